/*
 * Makes tweens that place an object by progress: the straight way from where it is when the tween
 * is made, plus a sideways push of curve times offset.
 */
#include "framework/motion/CurvedMoves.h"

#include "engine/ui/Area.h"

namespace Purrfold {

namespace {

std::function<Vec2(float)> PushedWay(Vec2 start, Vec2 end, Curve curve, float offset) {
    const Vec2 way = end - start;
    const float length = way.Length();
    // A way of (10, 0) gives (0, 1), its left. Without length there is no direction to divide out,
    // so up is taken.
    const Vec2 aside = length > 0 ? Vec2{-way.y, way.x} / length : Vec2{0, 1};
    return [=, curve = std::move(curve)](float t) { return start + way * t + aside * (curve(t) * offset); };
}

} // namespace

Tween DoMoveExt(Object& object, Vec2 endValue, float duration, Curve curve, float offset) {
    return Tween::Make(object, duration,
                       [&object, way = PushedWay(object.WorldPosition(), endValue, std::move(curve), offset)](
                           float t) { object.SetWorldPosition(way(std::clamp(t, 0.f, 1.f))); });
}

Tween DoAnchorPosExt(Area& area, Vec2 endValue, float duration, Curve curve, float offset) {
    return Tween::Make(area, duration,
                       [&area, way = PushedWay(area.AnchoredPosition(), endValue, std::move(curve), offset)](
                           float t) { area.SetAnchoredPosition(way(t)); });
}

} // namespace Purrfold
