// The slots of the board's own shop, as the player sees them.
#pragma once

#include "engine/time/ServerTime.h"
#include "state/shop/ShopState.h"
#include "ui/Doors.h"

namespace Purrfold {

using ShopSlots = std::vector<std::shared_ptr<ShopSlotState>>;

// One tab of the shop.
struct ShopTab {
    ShopTabType type;
    std::string_view slotType; // the goods' type in the tables, and the key of its name
};
inline constexpr ShopTab shopTabs[] = {
    {ShopTabType::Timed, "timed_shop"},        {ShopTabType::Gift, "gift_shop"},
    {ShopTabType::Regular, "regular_shop"},    {ShopTabType::Buildings, "buildings_shop"},
    {ShopTabType::Carrots, "automerger_shop"}, {ShopTabType::Real, "real_shop"}};

// Those that can be bought first, then those to be opened, then those that wait for others, then what is sold
// out. None on the map.
ShopSlots FindSlots(ShopTabType tab);
// What one costs now, or after so many more were bought; drawn anew at each call.
MoneyList PriceOf(const ShopSlotState& slot, int later = 0);
// Those that are new, that the player can afford and has not looked at yet: the red numbers.
int CountNews(const ShopSlots& slots);
int CountNews();                                 // on the whole board
ServerTime NextNewGoods(const ShopSlots& slots); // when the first of them are over; may be never
void NoteSeen(const ShopSlots& slots);
Signal<>& OnSeen();

} // namespace Purrfold
