/*
 * Keeps named counts that come into being when first needed: `Get` and `SetValue` add a missing
 * counter.
 */
#include "state/player/Counters.h"

#include "state/Clock.h"

namespace Purrfold {

CommonCounter::CommonCounter(std::string name, int count)
    : Name(std::move(name))
    , Count(count)
    , CreateTimestamp(NowSeconds()) {}

const CommonCounter& CounterList::Get(const std::string& name) {
    if (!Contains(name)) Add(name, CommonCounter(name, 0));
    return At(name);
}

void CounterList::SetValue(const std::string& name, int count) {
    // Adds the counter at 0 if it is missing, so the entry exists before its count is replaced.
    Get(name);
    CommonCounter& counter = Silent()[name];
    counter.Count = count;
    ValueChangedEvent(CommonCounter(counter)); // a copy: listeners may add counters
}

int CounterList::GetCounterValue(const std::string& name) const {
    // An unknown name reads as 0 and isn't added.
    const CommonCounter* counter = Find(name);
    return counter ? counter->Count : 0;
}

} // namespace Purrfold
