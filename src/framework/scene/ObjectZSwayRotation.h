// Rocks its object from side to side while it is enabled.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

class ObjectZSwayRotation final : public Component {
public:
    float swayAngle = 10;   // degrees to each side
    float swayDuration = 2; // seconds from one to the other

    void OnEnabled() override {
        Tween::Value<float>(*this, swayAngle, -swayAngle, swayDuration,
                            [this](float degrees) { Owner().SetRotation(degrees); })
            .With(Ease::InOutQuad)
            .Loops(Endless, Loop::Yoyo);
        Owner().SetRotation(swayAngle);
    }
    void OnDisabled() override { Service<Tweens>().Kill(*this); }
};

} // namespace Purrfold
