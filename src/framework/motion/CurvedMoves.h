// Movements on a straight line that a curve pushes aside: an arc, when the curve is a hump.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

class Area;

// `offset` is how far the curve's value 1 pushes; to the left of the way.
Tween DoMoveExt(Object& object, Vec2 endValue, float duration, Curve curve, float offset);
// Of an interface object. An ease that overshoots takes it past its end.
Tween DoAnchorPosExt(Area& area, Vec2 endValue, float duration, Curve curve, float offset);

} // namespace Purrfold
