/*
 * Works out local midnights and puts the game's clock and its one-shot timers on top of the online
 * service, which is looked up anew in the current game context on each call.
 */
#include "state/Clock.h"

#include "online/SyncTime.h"

#include <ctime>

namespace Purrfold {

ServerTime LocalMidnight(ServerTime moment, int daysLater) {
    const std::time_t seconds = moment.UnixSeconds();
    std::tm day{};
    ::localtime_r(&seconds, &day);
    day.tm_hour = day.tm_min = day.tm_sec = 0;
    // mktime carries a day that is out of range: 31 January plus 1 is day 32, which becomes 1
    // February.
    day.tm_mday += daysLater;
    day.tm_isdst = -1; // whichever holds there
    return ServerTime::FromUnixSeconds(std::mktime(&day));
}

Connection CallAt(ServerTime moment, std::function<void()> callback) {
    auto* online = GameContext::Current().Find<IOnlineService>();
    // Without the service the callback is dropped and an empty Connection comes back.
    if (!online) return {};
    return SyncTime::GetTimerForTimestamp(*online, moment,
                                          [call = std::move(callback)](ServerTime) { call(); });
}

ServerTime SyncedClock::Now() const {
    const auto* online = GameContext::Current().Find<IOnlineService>();
    return online ? online->ServerTime() : ServerClock::Now();
}
bool SyncedClock::IsTold() const {
    const auto* online = GameContext::Current().Find<IOnlineService>();
    return online && online->HasServerTime();
}

} // namespace Purrfold
