/*
 * Turns requests such as a flight, a hop or a shake into the pose of an item's picture, frame by
 * frame. Following and flying move the object itself; nearly everything else goes through springs
 * and timers into the pose alone. Requests that need time switch the component on, and OnUpdate()
 * switches it off once everything has come to rest. A new kind of motion must therefore wake it
 * and be counted in the test for rest.
 */
#include "board/view/ItemMotion.h"

#include "engine/motion/Ease.h"
#include "engine/time/Clocks.h"

#include <numbers>

namespace Purrfold {

// A frame of 0.02 seconds becomes two full steps and one of 0.4 of a step. Near the target the
// value snaps onto it, so that the picture doesn't stop slightly beside its place.
void Spring::Step(float seconds, float stiffness, float damping) {
    // Small steps keep a stiff spring calm on a slow machine.
    for (float left = seconds; left > 0; left -= 1 / 120.f) {
        const float step = std::min(left, 1 / 120.f);
        speed += ((target - value) * stiffness - speed * damping) * step;
        value += speed * step;
    }
    if (IsAtRest()) {
        value = target;
        speed = 0;
    }
}

// A negative time is the delay, during which the item stays put. Following has to end here because
// OnUpdate() prefers it to a flight. A flight cut short by Fly(), Place() or Lift() never calls
// its `onEnd`.
void ItemMotion::Fly(Flight flight) {
    _followed.reset();
    _flight = std::move(flight);
    _flightStart = Owner().Position();
    _flightTime = -_flight->delay;
    Awaken();
}

void ItemMotion::Place(Vec2 place) {
    _flight.reset();
    Owner().SetPosition(place);
}

void ItemMotion::Lift() {
    _flight.reset();
    _height.target = 0.16f;
    _size.target = 1.12f;
    _squash.speed = 3;
    // Holds the item where it is until the first Follow().
    _followed = Owner().Position();
    Awaken();
}
void ItemMotion::Follow(Vec2 place) {
    _followed = place;
    Awaken();
}
// Leaves the object where the hand had it; a Fly() or Place() has to bring it to its cell.
void ItemMotion::LetGo() {
    _followed.reset();
    _height.target = 0;
    _size.target = 1;
    Awaken();
}

void ItemMotion::Appear(float delay) {
    _appearDelay = delay;
    _view->SetHidden(true);
    _size.value = 0.2f;
    Awaken();
}
void ItemMotion::Vanish(float delay, float seconds) {
    _vanishDelay = delay;
    _vanishSeconds = seconds;
    Awaken();
}
void ItemMotion::Punch(float strength) {
    // Negative makes the picture narrow and tall first; landings push the other way, wide and
    // flat.
    _squash.speed -= strength * 22;
    Awaken();
}
void ItemMotion::Hop(float height, float delay) {
    if (_followed || _flight) return;
    // The speed that just reaches the height under a gravity of 14, the same number as in
    // OnUpdate(): 0.2 units need about 2.37. Change both together.
    _hopSpeed = std::sqrt(2 * 14 * height);
    _hopDelay = delay;
    Awaken();
}
void ItemMotion::Shake() {
    _shaking = 0.4f;
    Awaken();
}

void ItemMotion::LeanTo(Vec2 shift) {
    _calling = -1;
    _shiftX.target = shift.x;
    _shiftY.target = shift.y;
    Awaken();
}
// LeanTo() ends any call, so the new one may begin only after it.
void ItemMotion::CallTo(Vec2 shift) {
    LeanTo(shift);
    _call = shift;
    _calling = 0;
}
void ItemMotion::Calm() {
    LeanTo({});
}

void ItemMotion::StepFlight(float delta) {
    _flightTime += delta;
    if (_flightTime < 0) return;
    const float time = _flight->seconds > 0 ? std::min(1.f, _flightTime / _flight->seconds) : 1;
    const Vec2 before = Owner().Position();
    const float way = Eased(_flight->height > 0 ? Ease::InOutSine : Ease::OutCubic, time);
    Owner().SetPosition(Lerp(_flightStart, _flight->to, way));
    // Written straight into the spring, target included, so that it has nothing to catch up with
    // after landing.
    _height.value = _height.target = std::sin(time * std::numbers::pi_v<float>) * _flight->height;
    _height.speed = 0;
    if (delta > 0) _turn.target = std::clamp((before.x - Owner().Position().x) / delta * 1.2f, -14.f, 14.f);
    if (_flight->endSize != 1) _size.value = _size.target = Lerp(1, _flight->endSize, time * time);
    if (time < 1) return;

    _turn.target = 0;
    if (_flight->isHard) _squash.speed += 2.6f + _flight->height * 1.5f;
    // Taken out and the flight cleared before the call, so that `onEnd` can start another flight
    // without losing it. It may also destroy the object, which is why OnUpdate() checks for that
    // afterwards.
    const auto onEnd = std::move(_flight->onEnd);
    _flight.reset();
    if (onEnd) onEnd();
}

void ItemMotion::OnUpdate() {
    const float delta = Service<Clocks>().GameDelta();
    ItemPose& pose = _view->pose;
    if (_appearDelay >= 0) {
        _appearDelay -= delta;
        // While it waits to appear, nothing else advances, not even a flight.
        if (_appearDelay >= 0) return;
        _view->SetHidden(false);
        _size = {0.25f, 1, 9};
        _shine = 0.5f;
    }
    if (_vanishDelay >= 0 && (_vanishDelay -= delta) < 0) _vanishing = 0;
    // From here the vanishing alone sets size and alpha, and the springs are left out.
    if (_vanishing >= 0) {
        _vanishing += delta;
        const float time = std::min(1.f, _vanishing / _vanishSeconds);
        pose.size = 1 + 0.15f * std::sin(time * 3) - Eased(Ease::InBack, time);
        pose.alpha = 1 - time * time;
        if (time >= 1) Owner().Destroy();
        return;
    }

    if (_followed) {
        // Drawn to the place as if on a rubber band; it leans against the way it goes.
        const Vec2 at = Owner().Position(), way = *_followed - at;
        const Vec2 next = at + way * (1 - std::exp(-delta * 22));
        Owner().SetPosition(way.LengthSquared() < 1e-6f ? *_followed : next);
        _followSpeed = delta > 0 ? (next - at) / delta : Vec2{};
        _turn.target = std::clamp(-_followSpeed.x * 2.6f, -20.f, 20.f);
    } else if (_flight) {
        StepFlight(delta);
        if (!Owner().IsAlive()) return;
    } else {
        _turn.target = 0;
    }

    if (_hopDelay > 0) {
        _hopDelay -= delta;
    } else if (_hopSpeed != 0) {
        _height.value += _hopSpeed * delta;
        _hopSpeed -= 14 * delta;
        if (_height.value <= 0) {
            _height.value = _hopSpeed = 0;
            _squash.speed += 1.2f;
        }
    }

    // A hop or a flight sets the height itself; the spring would pull against it.
    if (_hopSpeed == 0 && !_flight) _height.Step(delta, 420, 26);
    _turn.Step(delta, 260, 17);
    _squash.Step(delta, 520, 17);
    _size.Step(delta, 330, 19);
    // The pull swings between half and the whole of the called shift.
    if (_calling >= 0) {
        _calling += delta;
        const float pull = 0.75f + 0.25f * std::sin(_calling * 7);
        _shiftX.target = _call.x * pull;
        _shiftY.target = _call.y * pull;
    }
    _shiftX.Step(delta, 230, 20);
    _shiftY.Step(delta, 230, 20);
    _shine = std::max(0.f, _shine - delta * 3.5f);
    _shaking = std::max(0.f, _shaking - delta);

    const float squash = std::clamp(_squash.value, -0.35f, 0.35f);
    pose.height = std::max(0.f, _height.value);
    pose.turn = _turn.value + (_calling >= 0 ? 3 * std::sin(_calling * 14) : 0);
    pose.stretch = {1 + squash, 1 - squash};
    pose.size = _size.value * (_calling >= 0 ? 1.05f : 1);
    pose.shift = {_shiftX.value + 0.09f * _shaking / 0.4f * std::sin(_shaking * 60), _shiftY.value};
    pose.shine = _shine;

    // Waiting to appear and vanishing needn't be listed, as both return earlier.
    const bool isAtRest = !_flight && !_followed && _calling < 0 && _shine == 0 && _shaking == 0 &&
                          _hopSpeed == 0 && _vanishDelay < 0 && _height.IsAtRest() && _turn.IsAtRest() &&
                          _squash.IsAtRest() && _size.IsAtRest() && _shiftX.IsAtRest() && _shiftY.IsAtRest();
    if (isAtRest) SetEnabled(false);
}

} // namespace Purrfold
