#pragma once

#include "framework/startup/GameService.h"

namespace Purrfold {

// Tells the tracker's server, if there is one, that this player plays: it knows which notice led him here.
class AttributionTracker final : public GameService<IGameService> {
public:
    void Initialize() override;

private:
    bool _isInitialized = false;
};

} // namespace Purrfold
