/*
 * Splits a counter name at its dots into a source and a name.
 */
#include "data/formats/CounterParser.h"

namespace Purrfold {

std::optional<CounterData> CounterParser::Parse(Cell cell) {
    if (IsNothing(cell)) return std::nullopt;
    const auto pieces = Split(*cell, '.');
    CounterData counter;
    // Any other prefix leaves the source at USER: `level.wins` gives LEVEL and `wins`, while
    // `user.wins` and `wins` alone give the same counter.
    if (pieces[0] == "level") counter.Source = CounterSource::LEVEL;
    if (pieces[0] == "event") counter.Source = CounterSource::EVENT;
    counter.Name = pieces.size() > 1 ? pieces[1] : *cell;
    return counter;
}

std::vector<CounterData> CounterParser::ParseArray(Cell cell) {
    std::vector<CounterData> counters;
    if (IsNothing(cell)) return counters;
    for (const std::string_view line : Lines(*cell))
        if (const auto counter = Parse(line)) counters.push_back(*counter);
    return counters;
}

} // namespace Purrfold
