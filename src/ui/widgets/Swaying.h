// Sways its object to and fro as long as it shows.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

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

} // namespace Purrfold
