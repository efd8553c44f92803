#include "state/Clock.h"

#include "online/SyncTime.h"

namespace Purrfold {

Connection CallAt(ServerTime moment, std::function<void()> callback) {
    auto* online = GameContext::Current().Find<IOnlineService>();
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
