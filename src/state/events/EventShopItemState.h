// What the player took from an event's shop, by item.
#pragma once

#include "engine/base/Signal.h"

#include <cstdint>

namespace Purrfold {

struct EventShopItemState {
    std::int64_t LastPurchaseTimestamp = 0; // server seconds; a free gift counts too
    std::int64_t LastAdsWatchedTimestamp = 0;
    int PurchasesCount = 0;

    Signal<> PurchaseEvent, AdsWatchedEvent;

    void Purchase();
    void WatchAds(); // makes the next gift free at once

    template <class Archive> void Fields(Archive& a) {
        a.Past("LastPurchaseTimestamp", LastPurchaseTimestamp);
        a.Past("LastAdsWatchedTimestamp", LastAdsWatchedTimestamp);
        a("PurchasesCount", PurchasesCount);
    }
};

} // namespace Purrfold
