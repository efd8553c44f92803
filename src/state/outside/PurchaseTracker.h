// The service that knows which advertisement has brought the player is told of each purchase. Nobody hears
// until one is bound.
#pragma once

#include <string>

namespace Purrfold {

struct TrackedPurchase {
    std::string priceMicros; // millionths, as a decimal number
    std::string isoCurrencyCode;
    std::string json, signature; // what the store has sold, as it signed it
};

class PurchaseTracker {
public:
    virtual ~PurchaseTracker() = default;
    virtual void PurchaseMade(const TrackedPurchase&) {}
};

} // namespace Purrfold
