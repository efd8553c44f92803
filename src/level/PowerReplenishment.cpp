#include "level/PowerReplenishment.h"

#include "data/catalogue/ConstantsLoader.h"
#include "engine/time/Scheduler.h"
#include "state/Clock.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
std::int64_t MillisecondsPerPower() {
    const float multiplier = Service<BoosterSums>().GetMultiplier(BoosterName::PLAYER_POWER);
    const float speed = ConstantsLoader::Instance().Get().PowerSpeed; // a day
    return std::max<std::int64_t>(1, std::int64_t(86'400'000.f / speed * (1 / multiplier)));
}
} // namespace

void PowerReplenishment::Start() {
    const auto& location = Service<Location>();
    const bool isHere = location.IsSpecialLevel() || location.IsMap();
    if (!isHere || _next.IsConnected() || !PlayerPersistence::Instance().IsLoaded()) return;
    if (const int given = GiveWhatIsDue(); given > 0)
        Service<IGameLogging>().BalanceGet("0:0:0:" + std::to_string(given), "power_restore");
}
void PowerReplenishment::Stop() {
    _next.Disconnect();
}

// The moment of the last unit moves on even when the power is full: nothing is saved up.
int PowerReplenishment::GiveWhatIsDue() {
    PlayerJState& player = Player();
    const std::int64_t interval = MillisecondsPerPower(), now = Now().unixMilliseconds;
    // A clock that was ahead and is right again must not keep him waiting until then.
    if (player.LastPowerTime() > now) player.SetLastPowerTime(now);
    const std::int64_t elapsed = now - player.LastPowerTime();
    const int units = int(std::min<std::int64_t>(elapsed / interval, 1'000'000));
    if (units > 0) {
        player.SetLastPowerTime(player.LastPowerTime() + elapsed - elapsed % interval);
        player.IncreasePower(units);
    }
    const double wait = double(interval - elapsed % interval) / 1000;
    _next = Service<Scheduler>().After(RealSeconds(wait), [this] { GiveWhatIsDue(); });
    return units;
}

std::int64_t PowerReplenishment::SecondsToNext() {
    const std::int64_t due = Player().LastPowerTime() + MillisecondsPerPower();
    return std::max<std::int64_t>(1, (due - Now().unixMilliseconds + 999) / 1000);
}

std::optional<ServerTime> PowerReplenishment::FullAt() {
    const int missing = ConstantsLoader::Instance().Get().PowerMax - Player().Power();
    if (missing <= 0) return {};
    return ServerTime{Player().LastPowerTime() + MillisecondsPerPower() * missing};
}

MoneyList PowerReplenishment::GetIncreasePowerToMaxPrice() {
    const ConstantsData& constants = ConstantsLoader::Instance().Get();
    const int missing = constants.PowerMax - Player().Power();
    MoneyList price;
    if (missing <= 0) return price;
    for (const StuffMoney& unit : constants.PricePowerPerUnit)
        price.emplace_back(unit.Name, unit.MultiplyCount(missing));
    return price;
}

} // namespace Purrfold
