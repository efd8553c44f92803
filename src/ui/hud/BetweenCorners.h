// Keeps a panel of the lower edge between the buttons in the two corners: on narrow windows it makes room.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class BetweenCorners final : public Component {
public:
    void OnStarted() override;

private:
    void Fit();
};

} // namespace Purrfold
