// Below the player's cat power: how far the next level is.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class CatPowerBar final : public Component {
public:
    void OnStarted() override;

private:
    void Refresh();
};

} // namespace Purrfold
