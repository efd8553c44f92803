// The player's cat power on its way to the next level.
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
