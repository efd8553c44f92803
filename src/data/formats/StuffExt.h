// What screens ask of prices and rewards as whole lists.
#pragma once

#include "data/formats/StuffMoney.h"

namespace Purrfold {

// The first amount of that currency; nullptr when there is none.
const StuffMoney* FindCurrency(const MoneyList& money, MoneyName name);
MoneyList Multiply(const MoneyList& money, int times); // a range is drawn anew each time
MoneyList MultiplyByFloat(const MoneyList& money, float factor);

class StuffExt {
public:
    // Has a view of its own: an item, cat, booster or island, or money other than stars.
    static bool HasView(const StuffBase& stuff);
    // That, or goods, which are shown by what they stand for.
    static bool IsPrintable(const StuffBase& stuff);
    static StuffList GetPrintable(const StuffList& stuffs);
};

} // namespace Purrfold
