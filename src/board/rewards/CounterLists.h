// Counters by the names that tables give them, such as "level.merges".
#pragma once

#include "data/formats/CounterParser.h"

namespace Purrfold {

class CounterList;

namespace Counters {

// None while there is no such place: no board is shown, no event runs.
CounterList* ListOf(CounterSource source);
// Nothing ("" or "-") and what does not exist yet count as 0, and take no steps.
int Get(Cell counter);
void Increment(Cell counter, int by);

} // namespace Counters
} // namespace Purrfold
