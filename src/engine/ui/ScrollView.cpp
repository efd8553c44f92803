/*
 * Moves a content object inside a window by dragging, wheel, gliding on and tweens. These ways
 * share one measure: PlaceOf tells where the content's left or bottom edge is, ReachOf between
 * which places it may rest, and MoveContent shifts it. Dragging collects movement that
 * OnLateUpdate turns into a speed, and once the drag ends OnLateUpdate spends that speed and draws
 * the content back from beyond its ends. StopMoving comes before each new movement so that old
 * speed and tweens don't work against it.
 */
#include "engine/ui/ScrollView.h"

#include "engine/motion/Tween.h"
#include "engine/ui/Interface.h"

namespace Purrfold {

namespace {
constexpr Axis bothAxes[] = {Axis::X, Axis::Y};
constexpr float slowingDown = 0.135f; // of the speed is left after a second
constexpr float pullBack = 12;        // a second, towards the end that was passed
constexpr float standsStill = 5;      // units a second
} // namespace

// A window of 300 that starts at 0 and content of 1000 give -700 to 0. On X the beginning is at
// "to"; on Y it is at "from", where the content's top meets the window's.
ScrollView::Reach ScrollView::ReachOf(Axis axis) const {
    const Object* content = Content();
    const Rect window = OwnArea().Local();
    const float start = Along(window.Min(), axis);
    if (!content) return {start, start};
    const float spare =
        Along(window.Size(), axis) - Along(Area::Of(*const_cast<Object*>(content)).Size(), axis);
    // Content that fits stays at its beginning: left, or top.
    if (spare >= 0) return axis == Axis::X ? Reach{start, start} : Reach{start + spare, start + spare};
    return {start + spare, start};
}

float ScrollView::PlaceOf(Axis axis) const {
    const Object* content = Content();
    if (!content) return 0;
    const Area& area = Area::Of(*const_cast<Object*>(content));
    return Along(content->Position(), axis) + Along(area.Local().Min(), axis);
}

void ScrollView::MoveContent(Axis axis, float place) {
    Object* content = Content();
    if (!content) return;
    Vec2 position = content->Position();
    // Shifts by the difference, so it doesn't matter where the content's own origin lies within
    // its area.
    Along(position, axis) += place - PlaceOf(axis);
    content->SetPosition(position);
}

// X runs from 0 at the left and Y from 1 at the top down to 0. It leaves that range while elastic
// content is beyond its end.
Vec2 ScrollView::NormalizedPosition() const {
    Vec2 normalized;
    for (const Axis axis : bothAxes) {
        const Reach reach = ReachOf(axis);
        Along(normalized, axis) = reach.to > reach.from ? (reach.to - PlaceOf(axis)) / (reach.to - reach.from)
                                  : axis == Axis::X     ? 0
                                                        : 1;
    }
    return normalized;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
    Service<Interface>().ArrangeChanged(); // new content has its size only then
    StopMoving();
    for (const Axis axis : bothAxes) {
        if (!Scrolls(axis)) continue;
        const Reach reach = ReachOf(axis);
        MoveContent(axis, Lerp(reach.to, reach.from, std::clamp(Along(position, axis), 0.f, 1.f)));
    }
    TellScrolled();
}

void ScrollView::CenterToItem(const Object& item, float seconds) {
    Service<Interface>().ArrangeChanged();
    StopMoving();
    const Area* area = item.Find<Area>();
    const Vec2 center = item.WorldTransform().Apply(area ? area->Local().Center() : Vec2{});
    // Both middles are compared in the window's own units, so the offset is the way the content
    // has to go.
    const Vec2 offset = OwnArea().Local().Center() - Owner().WorldTransform().Inverse().Apply(center);
    for (const Axis axis : bothAxes) {
        if (!Scrolls(axis)) continue;
        const Reach reach = ReachOf(axis);
        const float place = std::clamp(PlaceOf(axis) + Along(offset, axis), reach.from, reach.to);
        if (seconds <= 0) {
            MoveContent(axis, place);
            continue;
        }
        // The tweens belong to this component, which is how StopMoving finds them. Listeners hear
        // of the movement from OnLateUpdate.
        Tween::Value<float>(static_cast<Component&>(*this), PlaceOf(axis), place, seconds,
                            [this, axis](float p) { MoveContent(axis, p); })
            .With(Ease::InOutQuad)
            .Unscaled();
    }
}

void ScrollView::StopMoving() {
    _speed = {};
    if (auto* tweens = GameContext::Current().Find<Tweens>()) tweens->Kill(static_cast<Component&>(*this));
}

// Tells whether the content was faster than _tapSpeed before it was stopped. Content 10 units
// beyond its end counts as moving at 10 * 12 = 120 units a second.
bool ScrollView::StopGliding() {
    float speed = _speed.Length();
    for (const Axis axis : bothAxes) { // back from beyond its end, it moves as well
        const Reach reach = ReachOf(axis);
        const float place = PlaceOf(axis), beyond = place - std::clamp(place, reach.from, reach.to);
        if (Scrolls(axis)) speed = std::max(speed, std::abs(beyond) * pullBack);
    }
    const bool wasGliding = speed > _tapSpeed;
    StopMoving();
    return wasGliding;
}

Vec2 ScrollView::ToUnits(Vec2 framePoints) const {
    const Transform& place = Owner().WorldTransform();
    // The lengths of the transform's axes are its scale: at scale 2, 30 frame points are 15 units.
    // A scale of zero gives no movement instead of a division by zero.
    const float x = std::hypot(place.a, place.b), y = std::hypot(place.c, place.d);
    return {x > 0 ? framePoints.x / x : 0, y > 0 ? framePoints.y / y : 0};
}

void ScrollView::OnBeginDrag(const Touch& touch) {
    const Object* parent = Owner().Parent();
    auto* outer = parent ? parent->FindInParents<ScrollView>() : nullptr;
    _passedOn = nullptr;
    if (outer) {
        // The first stretch of the way tells which of the two is meant.
        const Vec2 way = touch.moved;
        const Axis axis = std::abs(way.x) > std::abs(way.y) ? Axis::X : Axis::Y;
        // The choice holds for the whole drag: OnDrag and OnEndDrag go to the same view, which may
        // have passed it on in turn.
        if (!Scrolls(axis) && outer->Scrolls(axis)) _passedOn = *outer;
    }
    if (_passedOn) return _passedOn->OnBeginDrag(touch);
    StopMoving();
    _isDragged = true;
    _movedBefore = {};
    _dragPlace = {PlaceOf(Axis::X), PlaceOf(Axis::Y)};
}

void ScrollView::OnDrag(const Touch& touch) {
    if (_passedOn) return _passedOn->OnDrag(touch);
    if (!_isDragged) return;
    const Vec2 moved = ToUnits(touch.moved);
    for (const Axis axis : bothAxes) {
        if (!Scrolls(axis)) continue;
        const Reach reach = ReachOf(axis);
        float& wanted = Along(_dragPlace, axis);
        // Keeps the place without the elastic slowing, so that a finger on its way back meets the
        // content where it left it.
        wanted += Along(moved, axis);
        Along(_movedBefore, axis) += Along(moved, axis);
        const float inside = std::clamp(wanted, reach.from, reach.to), beyond = wanted - inside;
        // Beyond its end the content follows ever more slowly.
        const float room = std::max(1.f, Along(OwnArea().Size(), axis));
        // With a window of 300, a pull of 150 beyond the end shows as 150 / (1 + 1) = 75, and
        // however long the pull, it stays below half the window.
        MoveContent(axis, _elastic ? inside + beyond / (1 + std::abs(beyond) * 2 / room) : inside);
    }
    TellScrolled();
}

void ScrollView::OnEndDrag(const Touch& touch) {
    if (const auto passedOn = std::exchange(_passedOn, nullptr)) return passedOn->OnEndDrag(touch);
    _isDragged = false;
    if (!_inertia) _speed = {};
}

void ScrollView::OnScroll(Vec2 steps) {
    StopMoving();
    // A view that doesn't scroll vertically takes the ordinary wheel sideways; the sign is turned
    // so that the same turn leads to the beginning in both.
    if (!_vertical) steps = {steps.x != 0 ? steps.x : -steps.y, 0};
    for (const Axis axis : bothAxes) {
        if (!Scrolls(axis)) continue;
        const Reach reach = ReachOf(axis);
        MoveContent(axis, std::clamp(PlaceOf(axis) - Along(steps, axis) * _scrollStep, reach.from, reach.to));
    }
    TellScrolled();
}

void ScrollView::OnLateUpdate() {
    const float delta = Service<Clocks>().RealDelta();
    if (delta <= 0) return;
    if (_isDragged) {
        // Smoothed, so that the last tiny movement before letting go doesn't decide alone.
        _speed = Lerp(_speed, std::exchange(_movedBefore, {}) / delta, std::min(1.f, delta * 15));
        return;
    }
    // Content may have changed its size in this frame, and ReachOf needs the new one.
    if (GameContext::Current().Find<Interface>()) Service<Interface>().ArrangeChanged();
    for (const Axis axis : bothAxes) {
        if (!Scrolls(axis)) continue;
        const Reach reach = ReachOf(axis);
        const float place = PlaceOf(axis), inside = std::clamp(place, reach.from, reach.to);
        float& speed = Along(_speed, axis);
        if (std::abs(place - inside) > 0.01f) {
            speed = 0;
            // After 0.1 seconds about 30 % of the distance is left, whatever the frame rate.
            // Without elasticity it jumps back at once.
            const float left = _elastic ? (place - inside) * std::exp(-pullBack * delta) : 0;
            MoveContent(axis, inside + (std::abs(left) < 0.5f ? 0 : left));
        } else if (speed != 0) {
            speed *= std::pow(slowingDown, delta);
            if (std::abs(speed) < standsStill) speed = 0;
            const float next = place + speed * delta, stopped = std::clamp(next, reach.from, reach.to);
            if (!_elastic && stopped != next) speed = 0; // it stands at its end
            // Elastic content may run past its end here; the next frame then drops its speed and
            // pulls it back.
            MoveContent(axis, _elastic ? next : stopped);
        }
    }
    TellScrolled();
}

void ScrollView::OnDisabled() {
    _isDragged = false;
    _passedOn = nullptr;
    StopMoving();
}

void ScrollView::TellScrolled() {
    if (!scrolled.HasListeners()) return;
    const Vec2 position = NormalizedPosition();
    if (position == _told) return;
    // Stored before the call, so a listener that sets the same position again doesn't start an
    // endless round.
    _told = position;
    scrolled(position);
}

} // namespace Purrfold
