// The ready-made movements of objects.
#include "engine/base/Random.h"
#include "engine/motion/Tween.h"

namespace Purrfold {

// The lambdas keep a reference to the object, which holds because the object is the owner too and
// ends the tween with itself.
Tween Tween::Move(Object& object, Vec2 to, float seconds) {
    return To<Vec2>(
        object, [&] { return object.Position(); }, [&](Vec2 p) { object.SetPosition(p); }, to, seconds);
}
// Start and steps are both world positions, so the goal stays a place in the world.
Tween Tween::MoveWorld(Object& object, Vec2 to, float seconds) {
    return To<Vec2>(
        object, [&] { return object.WorldPosition(); }, [&](Vec2 p) { object.SetWorldPosition(p); }, to,
        seconds);
}
Tween Tween::Scale(Object& object, Vec2 to, float seconds) {
    return To<Vec2>(
        object, [&] { return object.Scale(); }, [&](Vec2 s) { object.SetScale(s); }, to, seconds);
}
// Degrees are blended as plain numbers, without looking for the shorter way: from 350 to 10 it
// turns back through 340 degrees.
Tween Tween::Rotate(Object& object, float toDegrees, float seconds) {
    return To<float>(
        object, [&] { return object.Rotation(); }, [&](float r) { object.SetRotation(r); }, toDegrees,
        seconds);
}

Tween Tween::Jump(Object& object, Vec2 to, float height, int leaps, float seconds) {
    return Make(object, seconds,
                [&object, to, height, leaps, from = std::optional<Vec2>()](float t) mutable {
                    if (!from) from = object.Position();
                    // The whole part of `leap` counts finished hops and the rest is the way
                    // through this one. With 2 leaps, t = 0.25 gives 0.5 and the full height,
                    // since 4 * 0.5 * 0.5 = 1; t = 0.5 gives 0 and touches the ground. Fewer than
                    // one leap counts as one.
                    const float leap = t * float(std::max(1, leaps)),
                                inLeap = t >= 1 ? 1 : leap - std::floor(leap);
                    object.SetPosition(
                        t >= 1 ? to : Lerp(*from, to, t) + Vec2{0, 4 * height * inLeap * (1 - inLeap)});
                })
        .With(Ease::Linear);
}

Tween Tween::Path(Object& object, std::vector<Vec2> handlesAndEnds, float seconds) {
    return Make(
        object, seconds, [&object, points = std::move(handlesAndEnds), begun = false](float t) mutable {
            // The start goes in front once, at the first call; after that the end of each curve is
            // also the first point of the next.
            if (!std::exchange(begun, true)) points.insert(points.begin(), object.Position());
            // Six given points and the start make 7, so 2 curves; points left over from a group of
            // three are not used, and fewer than three move nothing.
            const std::size_t curves = (points.size() - 1) / 3;
            if (curves == 0) return;
            // At t = 1 the index would lie one past the last curve, and below 0 it could not be
            // made unsigned, so both are held back. `u` is not: an ease that overshoots runs on
            // beyond the ends.
            const std::size_t curve = std::min(std::size_t(std::max(0.f, t) * float(curves)), curves - 1);
            const Vec2* p = &points[curve * 3];
            const float u = t * float(curves) - float(curve), v = 1 - u;
            object.SetPosition(p[0] * (v * v * v) + p[1] * (3 * v * v * u) + p[2] * (3 * v * u * u) +
                               p[3] * (u * u * u));
        });
}

namespace {

// Swings that die away; `vibrato` counts them in a second. Between -1 and 1, and 0 at both ends.
Curve DyingSwing(float seconds, int vibrato, float elasticity) {
    // A whole number of half waves, so the sine is back at 0 at the end; at least two, so that it
    // can swing to both sides. Vibrato 10 over 0.3 seconds gives 3.
    const float swings = std::max(2.f, std::round(float(vibrato) * seconds));
    return [=](float t) {
        if (t <= 0 || t >= 1) return 0.f;
        const float swing = std::sin(Pi * swings * t) * (1 - t);
        return swing < 0 ? swing * elasticity : swing;
    };
}

// A new random direction for each swing, weaker each time.
std::function<Vec2(float)> DyingShake(float seconds, int vibrato) {
    // Directions are drawn when the tween is made, so playing the same shake again visits the same
    // places. Vibrato 10 over 0.5 seconds gives 5 turns and 6 places, at distances 0, 0.8, 0.6,
    // 0.4, 0.2 and 0.
    const int turns = std::max(2, int(std::round(float(vibrato) * seconds)));
    std::vector<Vec2> places(1);
    for (int i = 1; i < turns; ++i) {
        const float angle = Service<Random>().Range(0.f, 2 * Pi), left = 1 - float(i) / float(turns);
        places.push_back(Vec2{std::cos(angle), std::sin(angle)} * left);
    }
    places.emplace_back();
    return [=](float t) {
        const float place = std::clamp(t, 0.f, 1.f) * float(turns);
        // At t = 1 `place` equals `turns`; the cap keeps `index + 1` within the list and the blend
        // then ends on the last place.
        const std::size_t index = std::min(std::size_t(place), std::size_t(turns - 1));
        return Lerp(places[index], places[index + 1], place - float(index));
    };
}

// Adds an offset to what the object has when it begins, and takes it away again in the end.
template <class T, class Offset>
Tween Around(Object& object, T (Object::*get)() const, void (Object::*set)(T), Offset offset, float seconds) {
    // Home is read at the first call and the whole value is written at each one, so anything else
    // that sets it meanwhile is overwritten. A second swing begun during the first would take a
    // displaced value for its home; Settled prevents that. The last call sets home exactly,
    // without leftover rounding.
    return Tween::Make(object, seconds,
                       [=, &object, home = std::optional<T>()](float t) mutable {
                           if (!home) home = (object.*get)();
                           (object.*set)(t >= 1 ? *home : *home + offset(t));
                       })
        .With(Ease::Linear);
}

} // namespace

Tween Tween::PunchPosition(Object& object, Vec2 by, float seconds, int vibrato, float elasticity) {
    return Around<Vec2>(
        object, &Object::Position, &Object::SetPosition,
        [by, swing = DyingSwing(seconds, vibrato, elasticity)](float t) { return by * swing(t); }, seconds);
}
// The swing is added to the scale, not multiplied with it: at scale 2, a `by` of 0.2 reaches
// towards 2.2.
Tween Tween::PunchScale(Object& object, Vec2 by, float seconds, int vibrato, float elasticity) {
    return Around<Vec2>(
        object, &Object::Scale, &Object::SetScale,
        [by, swing = DyingSwing(seconds, vibrato, elasticity)](float t) { return by * swing(t); }, seconds);
}
Tween Tween::PunchRotation(Object& object, float degrees, float seconds, int vibrato, float elasticity) {
    return Around<float>(
        object, &Object::Rotation, &Object::SetRotation,
        [degrees, swing = DyingSwing(seconds, vibrato, elasticity)](float t) { return degrees * swing(t); },
        seconds);
}
// Strength weighs the two axes apart, so {10, 0} shakes sideways only.
Tween Tween::ShakePosition(Object& object, Vec2 strength, float seconds, int vibrato) {
    return Around<Vec2>(
        object, &Object::Position, &Object::SetPosition,
        [strength, shake = DyingShake(seconds, vibrato)](float t) { return strength * shake(t); }, seconds);
}

} // namespace Purrfold
