#include "shop/window/ShopSlots.h"

#include "data/settings/ShopItemSettings.h"
#include "state/board/LevelJState.h"
#include "state/money/Sale.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

ShopState* ShopOfBoard() {
    const Location& location = Service<Location>();
    return location.IsMap() || !location.LevelState ? nullptr : &location.LevelState->ShopState;
}

int Rank(const ShopSlotState& slot) {
    int rank = slot.NeedTap() ? 2 : 0;
    if (!slot.IsVisible()) rank += 2;
    if (!slot.GetData()->RequiredSlots.empty()) rank += 3;
    return rank;
}

bool IsAffordable(const ShopSlotState& slot) {
    return slot.IsVisible() && !(slot.Countable && slot.Count <= 0) && !slot.IsRequiresSlots() &&
           Player().Money->HasMoney(PriceOf(slot));
}

} // namespace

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

MoneyList PriceOf(const ShopSlotState& slot, int later) {
    // What others had to be bought for is a present.
    if (!slot.GetData()->RequiredSlots.empty()) return {};
    return FixPrice(slot.GetItem()->GetCostWithProgress(slot.Bought() + later));
}

int CountAffordable(const ShopSlots& slots) {
    return int(std::ranges::count_if(slots, [](const auto& slot) { return IsAffordable(*slot); }));
}

int CountAffordable() {
    const ShopState* shop = ShopOfBoard();
    return shop ? CountAffordable(shop->States) : 0;
}

} // namespace Purrfold
