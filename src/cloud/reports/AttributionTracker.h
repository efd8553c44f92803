#pragma once

#include "framework/startup/GameService.h"
#include "state/outside/PurchaseTracker.h"

namespace Purrfold {

// Tells the tracker's server, if there is one, that this player plays, and what he buys: it knows which
// notice led him here.
class AttributionTracker final : public GameService<IGameService>, public PurchaseTracker {
public:
    void Initialize() override;
    void PurchaseMade(const TrackedPurchase& purchase) override;

private:
    bool _isInitialized = false;
};

} // namespace Purrfold
