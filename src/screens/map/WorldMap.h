// The world map: the levels as islands, the camp, and the player's cat that walks between them. Start here.
//
// `content/Prefabs/Map/Map.xml` says where everything lies. A point's number is its level's place in the list
// of levels, from 1.
#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"
#include "level/PowerReplenishment.h"

#include <map>
#include <string>
#include <vector>

namespace Purrfold {

class ComponentRegistry;
class MapCat;
class MapPoint;
class Scene;
class ScrollView;

void BuildMapScene(Scene& scene);
void AddMapComponents(ComponentRegistry& registry);

class WorldMap final : public Component {
public:
    static WorldMap* Find(); // none while another place is shown
    ~WorldMap() override;

    MapPoint* GetPoint(int number) const;
    MapPoint* GetPoint(std::string_view levelName) const; // of an open level
    const std::map<int, MapPoint*>& Points() const { return _points; }
    MapCat& Cat() const;

    // Shows as much around an object as the map's edges allow; not while the player looks around himself.
    void CenterMap(const Object& item);
    void GlideTo(const Object& item); // the same, smoothly
    // The island to be won next, which may lie far from the cat; none when all are.
    MapPoint* NextPoint() const;
    void BlockCenterMap();
    void UnblockCenterMap() { _isCenteringBlocked = _isCenteringBlocked && _isCatMoving; }
    void SetCatMoving(bool moving);

    bool NeedSave = false; // when the map closes

    void OnCreated() override;
    void OnStarted() override;
    void OnFocus(bool hasFocus) override;
    void OnQuit() override;
    void OnDestroyed() override;

private:
    void ShowLevels();

    std::map<int, MapPoint*> _points;
    std::map<std::string, MapPoint*, std::less<>> _openPoints; // by level
    bool _isCenteringBlocked = false, _isCatMoving = false;
    PowerReplenishment _power;
    Tween _glide;
};

} // namespace Purrfold
