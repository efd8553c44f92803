/*
 * Takes the wall clock's Unix milliseconds afresh at each call.
 */
#include "data/ConditionSources.h"

#include "engine/base/GameContext.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

ServerTime ServerClock::Now() const {
    return {Service<Clocks>().Wall().unixMilliseconds};
}

} // namespace Purrfold
