// Moving hands that point at what to do next, one for each hint of the quests. They stand above everything
// and never catch a touch.
#pragma once

#include "data/catalogue/QuestData.h"
#include "engine/scene/Component.h"
#include "ui/widgets/QuestHelper.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Purrfold {

class AlphaGroup;
class World;

// Where a hand points, in frame points: it taps there, or drags something from there.
struct PointedPlace {
    Vec2 from, to;
    HandPlacement hand = {};
};

class HintHand final : public Component {
public:
    using Where = std::function<std::optional<PointedPlace>()>; // asked in every frame; none hides it

    void Point(QuestMarkType gesture, Where where);
    std::optional<PointedPlace> Pointed() const { return _where ? _where() : std::nullopt; }
    void OnCreated() override;
    void OnUpdate() override;

private:
    Vec2 Tap(float time, int taps); // how far the finger is from what it taps
    Vec2 Swipe(float time, Vec2 way);
    void Press(float depth);
    void Place(const HandPlacement& hand, Vec2 onCanvas);

    QuestMarkType _gesture = QuestMarkType::TAP;
    Where _where;
    float _time = 0;
    AlphaGroup* _group = nullptr;
    Object* _finger = nullptr;
    Object* _ring = nullptr;
    Object* _twice = nullptr; // says that it takes two taps
};

class HintHands final : public Component {
public:
    void OnCreated() override;

private:
    struct Wanted {
        std::string key; // the same hint goes on moving
        QuestMarkType gesture;
        HintHand::Where where;
        std::function<bool()> onBegin; // false: it has to wait
    };
    void Look();
    std::vector<Wanted> Collect();
    static void KeepOne(std::vector<Wanted>& wanted);
    // What the board itself always points at: clouds that can be bought, and gifts that fly by until the
    // player has tapped one of their kind.
    static void AddGoldClouds(const World& world, std::vector<Wanted>& wanted);
    static void AddGifts(std::vector<Wanted>& wanted);
    static std::optional<Wanted> PointAtBoard(const QuestMark& mark);

    std::map<std::string, Ref<HintHand>> _hands;
};

} // namespace Purrfold
