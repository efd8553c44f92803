// Names of counters in tables: "user.name", "level.name", "event.name", or a name alone for the player's own.
#pragma once

#include "data/formats/Cell.h"

#include <optional>
#include <string>
#include <vector>

namespace Purrfold {

enum class CounterSource { USER = 0, LEVEL = 1, EVENT = 2 };

struct CounterData {
    CounterSource Source = CounterSource::USER;
    std::string Name;
    bool operator==(const CounterData&) const = default;
};

class CounterParser {
public:
    static std::optional<CounterData> Parse(Cell cell);
    static std::vector<CounterData> ParseArray(Cell cell); // one a line
};

} // namespace Purrfold
