// The kittens' island, beside the camp's. It lies in the mist until an island has opened it.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

class MapNursery final : public Component {
public:
    void OnStarted() override;

private:
    void OnClick();
};

} // namespace Purrfold
