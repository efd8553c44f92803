// The settings' line about the player's account: whether this island is kept beyond this device, and the way
// in and out.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class AccountRow final : public Component {
public:
    void OnStarted() override;

private:
    void Refresh();
    void Press();
};

} // namespace Purrfold
