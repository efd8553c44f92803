// Reads stuff values from cells.
#pragma once

#include "data/formats/Cell.h"
#include "data/formats/StuffMoney.h"

namespace Purrfold {

class StuffParser {
public:
    // None when there is no ":" or no such type word. What a kind cannot read throws.
    static StuffPointer Parse(std::string_view text);
    // One value a line; those that give none are left out.
    static StuffList ParseArray(Cell cell);
    // A price: lines such as "coins:100".
    static MoneyList ParseMoney(Cell cell);
    // Several lists: one a line, its values between commas. A value that gives none leaves an empty entry.
    static std::vector<StuffList> ParseCompositeArray(Cell cell);
};

} // namespace Purrfold
