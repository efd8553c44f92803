/*
 * Answers questions and does sums on whole lists of prices and rewards. Results are new lists, and
 * the given ones stay unchanged.
 */
#include "data/formats/StuffExt.h"

#include "data/formats/StuffKinds.h"

#include <algorithm>
#include <iterator>

namespace Purrfold {

// The pointer leads into the given list, so it is good only until that list changes or ends; do
// not pass a temporary.
const StuffMoney* FindCurrency(const MoneyList& money, MoneyName name) {
    const auto found = std::ranges::find(money, name, &StuffMoney::Name);
    return found == money.end() ? nullptr : &*found;
}

MoneyList Multiply(const MoneyList& money, int times) {
    MoneyList product;
    // Multiply returns a shared pointer to the base class, while price lists hold plain money
    // values, so each result is cast back and copied out.
    for (const StuffMoney& one : money)
        product.push_back(*As<StuffMoney>(one.Multiply(times)));
    return product;
}

MoneyList MultiplyByFloat(const MoneyList& money, float factor) {
    MoneyList product;
    for (const StuffMoney& one : money)
        product.push_back(one.MultiplyByFloat(factor));
    return product;
}

bool StuffExt::HasView(const StuffBase& stuff) {
    if (const auto* money = dynamic_cast<const StuffMoney*>(&stuff)) return money->Name != MoneyName::STARS;
    return stuff.Type == StuffItem::TYPE || stuff.Type == StuffCat::TYPE ||
           stuff.Type == StuffBooster::TYPE || stuff.Type == StuffIsland::TYPE;
}

bool StuffExt::IsPrintable(const StuffBase& stuff) {
    return HasView(stuff) || stuff.Type == StuffGood::TYPE;
}

StuffList StuffExt::GetPrintable(const StuffList& stuffs) {
    StuffList printable;
    // Each entry is dereferenced unchecked, so the list must hold no null.
    std::ranges::copy_if(stuffs, std::back_inserter(printable),
                         [](const StuffPointer& stuff) { return IsPrintable(*stuff); });
    return printable;
}

} // namespace Purrfold
