// A window onto content that is larger than its own area. The content is its child "Content".
#pragma once

#include "engine/base/Signal.h"
#include "engine/input/Touch.h"
#include "engine/ui/UiPart.h"

namespace Purrfold {

class ScrollView final : public UiPart,
                         public IGlide,
                         public IBeginDrag,
                         public IDrag,
                         public IEndDrag,
                         public IScroll {
public:
    Signal<Vec2> scrolled; // the normalised position, whenever it changes

    void SetHorizontal(bool scrolls) { _horizontal = scrolls; }
    void SetVertical(bool scrolls) { _vertical = scrolls; }
    bool IsHorizontal() const { return _horizontal; }
    void SetInertia(bool inertia) { _inertia = inertia; }
    void SetElastic(bool elastic) { _elastic = elastic; }    // gives way at its ends
    void SetScrollStep(float units) { _scrollStep = units; } // for one notch of the wheel
    // What passes more slowly can be tapped. The more a stray tap costs, the less that may be.
    void SetTapSpeed(float unitsPerSecond) { _tapSpeed = unitsPerSecond; }

    Object* Content() const { return Owner().Child("Content"); }
    // 0 is the left or the bottom end, 1 the right or the top one.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    // Moves so that an object of the content stands in the middle, as far as the ends allow.
    void CenterToItem(const Object& item, float seconds = 0);
    void StopMoving();

    bool CatchesTouch() const override { return true; }
    bool StopGliding() override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;
    void OnScroll(Vec2 steps) override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    // How far the content may be moved: at `from` its right or upper end shows, at `to` its left or lower
    // one.
    struct Reach {
        float from, to;
    };
    Reach ReachOf(Axis axis) const;
    float PlaceOf(Axis axis) const; // of the content's left or lower edge
    void MoveContent(Axis axis, float place);
    bool Scrolls(Axis axis) const { return axis == Axis::X ? _horizontal : _vertical; }
    Vec2 ToUnits(Vec2 framePoints) const;
    void TellScrolled();

    bool _horizontal = false, _vertical = true, _inertia = true, _elastic = true;
    float _scrollStep = 60, _tapSpeed = 60;
    bool _isDragged = false;
    Vec2 _dragPlace; // where the finger alone would have moved the content
    Vec2 _speed;     // units a second
    Vec2 _movedBefore;
    Vec2 _told{-1, -1};
    Ref<ScrollView> _passedOn; // an outer view that scrolls the way this one doesn't
};

} // namespace Purrfold
