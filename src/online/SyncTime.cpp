/*
 * Builds timers out of subscriptions to the service's time stream. A timer and its subscription
 * hold each other alive until Cut breaks the ring, on firing or when the stream completes.
 */
#include "online/SyncTime.h"

#include <cmath>

namespace Purrfold::SyncTime {

namespace {

struct Timer final : Link {
    Callback callback;
    Connection clock; // holds this timer in turn, until it is cut

    void Fire(ServerTime now) {
        // Moved out first, since Cut clears the member. Cutting before the call means the callback
        // already finds this timer ended.
        const Callback fired = std::move(callback);
        Cut();
        Guard("SyncTime", [&] { fired(now); });
    }

protected:
    void OnCut() override {
        callback = nullptr;
        clock.Disconnect();
    }
};

} // namespace

Connection GetTimerForTimestamp(IOnlineService& onlineService, ServerTime moment, Callback callback) {
    auto timer = std::make_shared<Timer>();
    timer->callback = std::move(callback);
    timer->clock =
        onlineService.UnixTimeMillisecondsStream().Subscribe({[timer, moment](const ServerTime& now) {
                                                                  if (now >= moment) timer->Fire(now);
                                                              },
                                                              [timer] { timer->Cut(); }});
    return Connection(std::move(timer));
}

Connection GetTimerForSeconds(IOnlineService& onlineService, double delaySeconds, Callback callback) {
    const auto delay = std::int64_t(std::nearbyint(delaySeconds * 1000));
    // The moment is fixed here: 2.5 seconds from 10000 is 12500. If the server's clock is
    // corrected later, the wait grows or shrinks with it.
    return GetTimerForTimestamp(onlineService, {onlineService.ServerTime().unixMilliseconds + delay},
                                std::move(callback));
}

} // namespace Purrfold::SyncTime
