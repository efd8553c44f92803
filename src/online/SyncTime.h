// Timers on the server's clock. Each fires once, in the first frame at or after its moment, and never inside
// the call that starts it, even when the moment is past.
#pragma once

#include "online/IOnlineService.h"

#include <functional>

namespace Purrfold::SyncTime {

using Callback = std::function<void(ServerTime now)>;

// Seconds are taken to the nearest millisecond, halves to the even one.
Connection GetTimerForSeconds(IOnlineService& onlineService, double delaySeconds, Callback callback);
Connection GetTimerForTimestamp(IOnlineService& onlineService, ServerTime moment, Callback callback);

} // namespace Purrfold::SyncTime
