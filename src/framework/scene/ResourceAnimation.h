// A picture that swells and shrinks while what lies behind it turns. Once disabled, it stays still.
#pragma once

#include "engine/motion/Tween.h"

namespace Purrfold {

class ResourceAnimation final : public Component {
public:
    Ref<Object> spriteTransform, spriteBgTransform; // either may be absent
    Vec2 spriteScaleDelta{0.1f, 0.1f};
    float spriteScaleDuration = 1, bgRotateDuration = 15;

    void OnStarted() override {
        if (spriteTransform) {
            Object& icon = *spriteTransform;
            _pulse = Tween::Scale(icon, icon.Scale() + spriteScaleDelta, spriteScaleDuration);
            _pulse.With(Ease::Linear).Loops(Endless, Loop::Yoyo).AlsoEndsWith(*this);
        }
        if (spriteBgTransform) {
            _turn = Tween::Rotate(*spriteBgTransform, 360, bgRotateDuration);
            _turn.With(Ease::Linear).Loops(Endless).AlsoEndsWith(*this);
        }
    }
    void OnDisabled() override {
        _pulse.Kill();
        _turn.Kill();
    }

private:
    Tween _pulse, _turn;
};

} // namespace Purrfold
