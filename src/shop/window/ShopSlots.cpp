/*
 * Answers what the board's shop has to offer: which slots a tab shows and in what order, what they
 * cost, when stock runs out and how many goods are news. News is what SeenGoods does not hold yet
 * and the player can pay for. CountNews first lets KnowStock enter a board's initial stock, and
 * NoteSeen adds what was looked at, stores the list and then signals. On the map, or without a
 * board, there are no slots and no news.
 */
#include "shop/window/ShopSlots.h"

#include "data/formats/Cell.h"
#include "data/settings/ShopItemSettings.h"
#include "engine/files/Preferences.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/money/Sale.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

ShopState* ShopOfBoard() {
    const Location& location = Service<Location>();
    return location.IsMap() || !location.LevelState ? nullptr : &location.LevelState->ShopState;
}

// Lower comes first. The other marks add up to at most 2 + 2 + 3 = 7, so 10 keeps what is sold out
// at the end.
int Rank(const ShopSlotState& slot) {
    if (slot.IsSoldOut()) return 10;
    int rank = slot.NeedTap() ? 2 : 0;
    if (!slot.IsVisible()) rank += 2;
    if (!slot.GetData()->RequiredSlots.empty()) rank += 3;
    return rank;
}

bool IsAffordable(const ShopSlotState& slot) {
    return slot.IsVisible() && !slot.IsSoldOut() && !slot.IsRequiresSlots() &&
           Player().Money->HasMoney(PriceOf(slot));
}

// The newest last. Those of other boards stay, too.
class SeenGoods {
public:
    SeenGoods() {
        const std::string stored = Service<Preferences>().GetText(preferenceKey);
        for (const std::string_view slot : Split(stored, separator))
            if (!slot.empty()) _slots.emplace_back(slot);
    }
    bool Has(const std::string& slot) const { return std::ranges::find(_slots, slot) != _slots.end(); }
    void Add(const std::string& slot) {
        constexpr std::size_t most = 400;
        // Goods already known keep their old place, so looking again does not make them newer.
        if (Has(slot)) return;
        _slots.push_back(slot);
        // The 401st entry pushes out the oldest one.
        if (_slots.size() > most) _slots.erase(_slots.begin());
    }
    void Store() const {
        std::string all;
        for (const std::string& slot : _slots)
            all += slot + separator;
        Service<Preferences>().Set(preferenceKey, all);
    }
    Signal<> changed;

private:
    static constexpr const char* preferenceKey = "seen_goods";
    static constexpr char separator = ' ';
    std::vector<std::string> _slots;
};

// Other goods in a slot are news again; a new stock of the same is none.
std::string NewsKeyOf(const ShopSlotState& slot) {
    // A slot "a" with "fish" gives "a:fish". If it can hold several goods, the creation time
    // follows, so each new draw gets a key of its own.
    const std::string key = slot.Name + ":" + slot.ShopItemName;
    return slot.GetData()->Items->List.size() > 1 ? key + ":" + std::to_string(slot.CreateTimestamp) : key;
}

// What a shop has sold from the beginning is no news there. Whatever joins it later is, and what changes
// daily.
void KnowStock(SeenGoods& seen) {
    const ShopState* shop = ShopOfBoard();
    const std::string key = "stock:" + Service<Location>().Level();
    if (!shop || seen.Has(key)) return;
    for (const auto& slot : shop->States)
        if (slot->IsVisible() && slot->GetData()->Type->Name != shopTabs[0].slotType)
            seen.Add(NewsKeyOf(*slot));
    // The mark lies in the same list as the goods, so the stock is entered once for a level.
    seen.Add(key);
    seen.Store();
}

} // namespace

// The tab has to be one of shopTabs. Slots of equal rank keep the board's order.
ShopSlots FindSlots(ShopTabType tab) {
    const auto* known = std::ranges::find(shopTabs, tab, &ShopTab::type);
    const ShopState* shop = ShopOfBoard();
    ShopSlots slots;
    if (!shop) return slots;
    for (const auto& slot : shop->States)
        if (slot->CanBeRendered() && slot->GetData()->Type->Name == known->slotType) slots.push_back(slot);
    std::ranges::stable_sort(slots, {}, [](const auto& slot) { return Rank(*slot); });
    return slots;
}

ServerTime NextNewGoods(const ShopSlots& slots) {
    ServerTime next = ServerTime::Never();
    // A slot that ends in this very second still counts and gives the next second, so the result
    // lies ahead. Ends already past, and 0 for none, are passed over.
    for (const auto& slot : slots)
        if (const std::int64_t end = slot->GetExpireTimestamp(); end >= NowSeconds())
            next = std::min(next, ServerTime::FromUnixSeconds(end + 1));
    return next;
}

MoneyList PriceOf(const ShopSlotState& slot, int later) {
    // What others had to be bought for is a present.
    if (!slot.GetData()->RequiredSlots.empty()) return {};
    // With 3 bought and later at 1, this is the cost at step 4.
    return FixPrice(slot.GetItem()->GetCostWithProgress(slot.Bought() + later));
}

int CountNews(const ShopSlots& slots) {
    auto& seen = Service<SeenGoods>();
    KnowStock(seen);
    return int(std::ranges::count_if(
        slots, [&](const auto& slot) { return !seen.Has(NewsKeyOf(*slot)) && IsAffordable(*slot); }));
}

int CountNews() {
    const ShopState* shop = ShopOfBoard();
    return shop ? CountNews(shop->States) : 0;
}

void NoteSeen(const ShopSlots& slots) {
    auto& seen = Service<SeenGoods>();
    // Locked goods are left out, so they can still be news once they open.
    for (const auto& slot : slots)
        if (slot->IsVisible()) seen.Add(NewsKeyOf(*slot));
    seen.Store();
    OnSeen()();
}

Signal<>& OnSeen() {
    return Service<SeenGoods>().changed;
}

} // namespace Purrfold
