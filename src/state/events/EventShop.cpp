// The event's shop: some items are free again a while after they were taken, or at once for a watched video.
#include "data/catalogue/EventShopLoader.h"
#include "data/catalogue/EventsLoader.h"
#include "state/Clock.h"
#include "state/events/EventState.h"

#include <algorithm>
#include <cmath>

namespace Purrfold {

// The fields change before the signal, because SetFreeTimer answers it and computes from
// LastPurchaseTimestamp.
void EventShopItemState::Purchase() {
    LastPurchaseTimestamp = NowSeconds();
    ++PurchasesCount;
    PurchaseEvent();
}

void EventShopItemState::WatchAds() {
    LastAdsWatchedTimestamp = NowSeconds();
    AdsWatchedEvent();
}

// Even a mere question about an item creates its entry here. The entry is held by shared pointer,
// so the reference outlives later additions to the map.
EventShopItemState& EventState::GetShopItemState(const std::string& itemName) {
    if (const auto* found = _shopItems.Find(itemName)) return **found;
    EventShopItemState& item = *_shopItems.Set(itemName, std::make_shared<EventShopItemState>());
    FollowShopItem(item);
    LogInfo("[EventState] New EventShopItemState added: " + itemName);
    return item;
}

// Call it once per item, when it is made or after loading: a second connection would rebuild the
// timers twice for each purchase.
void EventState::FollowShopItem(EventShopItemState& item) {
    _following += item.PurchaseEvent.Connect([this] { SetFreeTimer(); });
    _following += item.AdsWatchedEvent.Connect([this] { SetFreeTimer(); });
}

// The player may be elsewhere.
void EventState::SetFreeTimer() {
    // All timers are built anew from the timestamps, so none is left from before the latest
    // purchase.
    _freeTimers.Clear();
    const EventData* proto = Proto();
    for (const auto& [name, _] : _shopItems) {
        const auto* item = proto ? EventShopLoader::Instance().Get(proto->LevelName, name) : nullptr;
        if (!item) continue;
        const auto free = ServerTime::FromUnixSeconds(GetFreeItemTimestamp(*item));
        if (free > Now()) _freeTimers += CallAt(free, [this] { ShopFreeItemEvent(); });
    }
    ShopFreeItemEvent();
}

// Zero or less means free. A video watched after the last purchase gives -1 at once, and the next
// purchase uses it up; a tie in seconds counts as used. An item never bought has timestamp 0, so
// its wait is normally long over.
float EventState::GetFreeItemTimeLeft(const EventShopItemData& item) {
    const EventShopItemState& state = GetShopItemState(item.Item->Name);
    if (state.LastPurchaseTimestamp < state.LastAdsWatchedTimestamp) {
        LogInfo("[EventState] Ads watched: " + std::to_string(state.LastAdsWatchedTimestamp) +
                "; Now user cat get his free reward");
        return -1;
    }
    const std::int64_t passed = NowSeconds() - state.LastPurchaseTimestamp;
    const double left = double(item.FreeInterval) - double(passed);
    LogInfo("[EventState] Seconds from last purchase: " + std::to_string(passed) +
            "; Next free purchase in " + std::to_string(left));
    return float(left);
}

// Rounded up so that the timer does not fire too early: taken at 1000 with an interval of 10.5,
// the item still has 0.5 seconds left at 1010 and is free at 1011.
std::int64_t EventState::GetFreeItemTimestamp(const EventShopItemData& item) {
    return GetShopItemState(item.Item->Name).LastPurchaseTimestamp +
           std::int64_t(std::ceil(item.FreeInterval));
}

// An interval of 0 or less marks an item that is never free, not even after a video.
bool EventState::IsFree(const EventShopItemData& item) {
    return item.FreeInterval > 0 && GetFreeItemTimeLeft(item) <= 0;
}

// What nobody has bought yet may be free, too.
bool EventState::IsFreeItemAvailable() {
    return std::ranges::any_of(EventShopLoader::Instance().GetEventShopItems(),
                               [&](const EventShopItemData* item) { return IsFree(*item); });
}

} // namespace Purrfold
