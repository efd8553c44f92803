/*
 * Gives the player power as time passes, and tells when it will be full and what filling it costs.
 * It all rests on LastPowerTime in the player's state, so the time away counts as well. Start
 * gives what is due and GiveWhatIsDue then plans its own next call through _next, until Stop cuts
 * that.
 */
#include "level/PowerReplenishment.h"

#include "data/catalogue/ConstantsLoader.h"
#include "engine/time/Scheduler.h"
#include "framework/motion/MathExtension.h"
#include "state/Clock.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <cmath>
#include <map>

namespace Purrfold {

namespace {
std::int64_t MillisecondsPerPower(float multiplier) {
    const float speed = ConstantsLoader::Instance().Get().PowerSpeed; // a day
    // A speed of 288 a day makes 300,000 milliseconds for a unit, and a multiplier of 2 halves
    // that. The result is at least 1 because it is used as a divisor.
    return std::max<std::int64_t>(1, std::int64_t(86'400'000.f / speed * (1 / multiplier)));
}
std::int64_t MillisecondsPerPower() {
    return MillisecondsPerPower(Service<BoosterSums>().GetMultiplier(BoosterName::PLAYER_POWER));
}
} // namespace

void PowerReplenishment::Start() {
    const auto& location = Service<Location>();
    const bool isHere = location.IsSpecialLevel() || location.IsMap();
    // A connected _next means that it runs already; a second Start must not plan a second chain of
    // calls.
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
        // Moves by whole intervals and keeps the rest: with an interval of 300,000 and 700,000
        // elapsed, 2 units are given, the moment moves on by 600,000 and 100,000 count towards the
        // next.
        player.SetLastPowerTime(player.LastPowerTime() + elapsed - elapsed % interval);
        player.IncreasePower(units);
    }
    // Meanwhile a booster may come or go, or the clock be put right.
    const double wait = std::min(1.0, double(interval - elapsed % interval) / 1000);
    _next = Service<Scheduler>().After(RealSeconds(wait), [this] { GiveWhatIsDue(); });
    return units;
}

std::int64_t PowerReplenishment::SecondsToNext() {
    const std::int64_t due = Player().LastPowerTime() + MillisecondsPerPower();
    // Adding 999 rounds up, so 1,001 milliseconds show as 2 seconds.
    return std::max<std::int64_t>(1, (due - Now().unixMilliseconds + 999) / 1000);
}

std::optional<ServerTime> PowerReplenishment::FullAt() {
    std::int64_t missing = ConstantsLoader::Instance().Get().PowerMax - Player().Power();
    if (missing <= 0) return {};
    // Boosters may run out before.
    std::multimap<ServerTime, float> ends;
    float percent = 0;
    for (const BoosterState& booster : Player().BoosterStates) {
        const BoosterData* data = booster.Proto();
        if (!data || booster.IsOver || data->BoosterName != BoosterName::PLAYER_POWER) continue;
        ends.emplace(booster.GetExpireDate(), data->Value);
        percent += data->Value;
    }
    double from = double(Player().LastPowerTime()), left = double(missing);
    // Goes from one booster's end to the next, each stretch at its own speed. Say 10 units are
    // missing, one takes 100 seconds boosted and 200 without, and the booster ends after 400: that
    // gives 4, the other 6 take 1,200, so power is full after 1,600.
    for (const auto& [end, value] : ends) {
        const double given =
            (double(end.unixMilliseconds) - from) / double(MillisecondsPerPower(PercentToFactor(percent)));
        if (given >= left) break;
        // A booster that ended before the last unit gives a negative stretch, which must not add
        // to what is missing.
        left -= std::max(0.0, given);
        from = std::max(from, double(end.unixMilliseconds));
        percent -= value;
    }
    return ServerTime{std::llround(from + left * double(MillisecondsPerPower(PercentToFactor(percent))))};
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
