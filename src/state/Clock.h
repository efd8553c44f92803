// The server's time, by which everything saved goes.
#pragma once

#include "data/ConditionSources.h"
#include "engine/base/GameContext.h"

namespace Purrfold {

inline ServerTime Now() { return Service<ServerClock>().Now(); }
inline std::int64_t NowSeconds() { return Now().UnixSeconds(); }

} // namespace Purrfold
