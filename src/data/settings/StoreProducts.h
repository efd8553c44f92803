// The products that the store knows, as far as prices need them. Knows none until the store client binds its
// own.
#pragma once

#include <string>
#include <string_view>

namespace Purrfold {

struct StoreProduct {
    std::string Id;
    std::string LocalizedPrice; // in the player's currency; may be empty
};

class StoreProducts {
public:
    virtual ~StoreProducts() = default;
    // Consumables and subscriptions alike.
    virtual const StoreProduct* Find(std::string_view /*productId*/) const { return nullptr; }
};

// The store's price, or "4.99 USD" from the table as the player's language writes numbers.
std::string GetStorePrice(std::string_view productId, double tablePrice, const std::string& tableCurrency);

} // namespace Purrfold
