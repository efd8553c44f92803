// One unit as it is seen: its figure follows it, moves its legs while it walks, and carries what it carries.
#pragma once

#include "agents/Unit.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class SkeletonView;
class SpriteView;

class UnitFigure : public Component {
public:
    void SetSize(float size);
    // Where a finger finds it: a circle around its middle.
    void SetTapArea(float middle, float reach) {
        _middle = middle;
        _reach = reach;
    }
    void Show(Unit& unit);
    void Follow(float seconds); // each frame

    void Appear();
    Vec2 Middle() const;
    bool IsAt(Vec2 place) const;
    void SetCarried(const std::string& item); // empty: nothing
    void Say(const std::string& key);         // in a bubble that rises and fades
    void ShowLives(float part);               // for a moment
    void Lift(bool isHeld);                   // above everything else
    void StepAside(Vec2 by) { _aside = by; }  // from the place that its unit has
    void SetPace(float pace);                 // of all that it does; 1 is the usual one

    static constexpr float feet = 0.28f; // they stand below the middle of their place

protected:
    Unit* _unit = nullptr; // none: it has left, and this is its farewell

private:
    void FollowWork();
    void Move(float seconds);
    void Gesture();
    void Snore();
    void GoInside();
    void StepOutside();
    Vec2 Standpoint() const;

    float _size = 1;
    float _middle = 0.5f, _reach = 0.5f;
    Vec2 _aside;
    int _gesture = -1;
    float _walkedAgo = 1; // seconds
    bool _isHeld = false, _isInside = false;
    std::string _carried;
    Ref<SpriteView> _carriedSprite;
    Ref<Object> _progress, _speech, _lives;
};

} // namespace Purrfold
