// Keeps a panel of the lower edge between the buttons in the two corners. Where it could hardly be read there
// it belongs above them: who moves it up and down adds the lift.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class BetweenCorners final : public Component {
public:
    void OnStarted() override;
    float Lift() const { return _lift; } // in canvas units

private:
    void Fit();
    float _lift = 0;
};

} // namespace Purrfold
