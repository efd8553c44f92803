// The till. Whatever costs something of the wallet is sold here, in one call without a wait: the save has the
// price and the goods, or neither.
//
//     const MoneyList price = FixPrice(item.Cost); // drawn once: shown, and taken as shown
//     const Sale sale{price, "level_shop", [&] { return GiveOnBoard(stuff); }};
//     if (Sell(sale) == SaleAnswer::Sold) ShowSold();
//
// Windows call `Buy` of ui/money/Paying.h instead, which says to the player why not.
//
// Taps come twice: `handOver` looks whether its deed is done already, does it, and notes it in the same step.
#pragma once

#include "data/formats/StuffMoney.h"

#include <functional>
#include <string>

namespace Purrfold {

enum class SaleAnswer {
    Sold,
    MoneyMissing,
    GemsLocked, // in the settings
    NotHandedOver,
};

struct Sale {
    MoneyList price; // of `FixPrice`
    // What the money was spent on, for the report of it. Empty: the seller reports in his own way.
    std::string use;
    // Gives the goods or does the deed, at once. What can't come at once is owed: `Owe` of
    // state/debts/Debts.h. False, or an exception: it could not be done, nothing has changed, and nothing is
    // paid.
    std::function<bool()> handOver;
};

MoneyList FixPrice(const MoneyList& price);
// What stands in the way of paying this; Sold when nothing does.
SaleAnswer CheckPrice(const MoneyList& price);
[[nodiscard]] SaleAnswer Sell(const Sale& sale);

} // namespace Purrfold
