/*
 * Picks the price text to show, the store's own before the one made from the table.
 */
#include "data/settings/StoreProducts.h"

#include "data/texts/TranslateManager.h"
#include "engine/base/GameContext.h"

namespace Purrfold {

std::string GetStorePrice(std::string_view productId, double tablePrice, const std::string& tableCurrency) {
    const StoreProduct* product = Service<StoreProducts>().Find(productId);
    // A product that is known but has no price text yet also falls through to the table.
    if (product && !product->LocalizedPrice.empty()) return product->LocalizedPrice;
    return DeviceCulture().Write(tablePrice) + " " + tableCurrency;
}

} // namespace Purrfold
