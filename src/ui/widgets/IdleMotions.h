// Small movements that never end, for things that want to be seen.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

// To and fro.
class ObjectZSwayRotation final : public Component {
public:
    float swayAngle = 10, swayDuration = 2;

    void OnEnabled() override {
        Owner().SetRotation(swayAngle);
        _sway = Tween::Rotate(Owner(), -swayAngle, swayDuration);
        _sway.With(Ease::InOutQuad).Loops(Endless, Loop::Yoyo);
    }
    void OnDisabled() override { _sway.Kill(); }

private:
    Tween _sway;
};

// A little larger, and back.
class ResourceAnimation final : public Component {
public:
    float spriteScaleDelta = 0.1f, spriteScaleDuration = 1;

    void OnEnabled() override {
        _home = Owner().Scale();
        _pulse = Tween::Scale(Owner(), _home * (1 + spriteScaleDelta), spriteScaleDuration);
        _pulse.With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
    }
    void OnDisabled() override {
        _pulse.Kill();
        Owner().SetScale(_home);
    }

private:
    Vec2 _home;
    Tween _pulse;
};

} // namespace Purrfold
