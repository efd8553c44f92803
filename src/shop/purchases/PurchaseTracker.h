// The service that knows which advertisement has brought the player is told of each purchase. Until one is
// bound nobody hears.
#pragma once

#include "shop/purchases/Receipts.h"

namespace Purrfold {

struct TrackedPrice {
    std::string Micros; // millionths, as a decimal number
    std::string IsoCurrencyCode;

    template <class Archive> void Fields(Archive& a) {
        a("price_amount_micros", Micros);
        a("price_currency_code", IsoCurrencyCode);
    }
};

class PurchaseTracker {
public:
    virtual ~PurchaseTracker() = default;
    virtual void PurchaseMade(const TrackedPrice&, const SignedPurchase&) {}
};

} // namespace Purrfold
