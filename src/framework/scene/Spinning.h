// Turns its object without end, whatever the game's time does.
#pragma once

#include "engine/scene/Object.h"

namespace Purrfold {

class Spinning final : public Component {
public:
    void SetSpeed(float degreesPerSecond) { _speed = degreesPerSecond; }
    void OnUpdate() override {
        Owner().SetRotation(Owner().Rotation() - _speed * Service<Clocks>().RealDelta());
    }

private:
    float _speed = 150;
};

} // namespace Purrfold
