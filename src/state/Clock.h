// The server's time, by which everything saved goes.
#pragma once

#include "data/ConditionSources.h"
#include "engine/base/Connection.h"
#include "engine/base/GameContext.h"

#include <functional>

namespace Purrfold {

inline ServerTime Now() {
    return Service<ServerClock>().Now();
}
inline std::int64_t NowSeconds() {
    return Now().UnixSeconds();
}

// The midnight with which the day of that moment began where the player is, or one so many days later.
ServerTime LocalMidnight(ServerTime moment, int daysLater = 0);

// Calls once, in the first frame at or after the moment, and never inside this call. Only while the online
// services run: without them no time passes for the game.
Connection CallAt(ServerTime moment, std::function<void()> callback);

// The clock that the online services keep; the device's before they are there. The composition root binds it.
class SyncedClock final : public ServerClock {
public:
    ServerTime Now() const override;
    bool IsTold() const override;
};

} // namespace Purrfold
