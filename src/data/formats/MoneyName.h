// The currencies.
#pragma once

#include "data/formats/EnumParser.h"

namespace Purrfold {

// Values start at 1, so the MoneyName{} that EnumParser::Require passes to EnumNames is no member.
enum class MoneyName { COINS = 1, GEMS = 2, STARS = 3, STONES = 4, CARROTS = 5 };

// Names must be upper case, because Require raises the cell's letters before comparing.
constexpr auto EnumNames(MoneyName) {
    return std::to_array<EnumName<MoneyName>>({{"COINS", MoneyName::COINS},
                                               {"GEMS", MoneyName::GEMS},
                                               {"STARS", MoneyName::STARS},
                                               {"STONES", MoneyName::STONES},
                                               {"CARROTS", MoneyName::CARROTS}});
}

} // namespace Purrfold
