/*
 * Changes the player's cat power and power through their setters, so that observers hear of it,
 * and logs the result. Bought power runs from BuyIncreasePowerToMax through Sell into
 * IncreasePower, which cuts the amount to the cap. KeepPowerOf alters no power: it moves the time
 * from which power is still to be given.
 */
#include "data/catalogue/ConstantsLoader.h"
#include "framework/motion/MathExtension.h"
#include "state/events/SeasonStateList.h"
#include "state/money/Sale.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/QuestReports.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

void PlayerJState::IncreaseCatPower(int value) {
    SetCatPower(_catPower + value);
    // A loss refreshes the seasons whatever SetCatPower found, since that asks
    // NeedUpdateOnCatPower first.
    if (value < 0) SeasonStates->UpdateStates();
    Service<QuestReports>().ProgressAim("cat_power", {_catPower});
    LogInfo("Player now have cat power: " + std::to_string(_catPower));
    SetCatPowerLevel(_catPowerLevel + value);
    Spawn(Service<ProgressSaver>().SaveAsync("Cat power increased")).Release();
}

void PlayerJState::IncreasePower(int value, const std::optional<LogValues>& report) {
    // A cap of 0 or less means no limit. With a cap of 100 and 90 in hand, 30 becomes 10; at or
    // over the cap nothing is left, and the next check returns before anything is set or logged.
    if (const int cap = ConstantsLoader::Instance().Get().PowerMax; cap > 0)
        value = std::min(value, cap - _power);
    if (value <= 0) return;
    SetPower(_power + value);
    if (report) {
        LogValues values = *report;
        values["energy_recieved"] = std::int64_t(value);
        Service<IGameLogging>().OnAnyEvent("[level]energy_bought", values);
        Service<IGameLogging>().BalanceSpend("0:0:0:" + std::to_string(value), "power_restore");
    }
    LogInfo("Player now have power: " + std::to_string(_power));
}

// Power is given later, at the rate of that moment. So the time that a booster has hastened is stretched to
// what it is worth without it.
void PlayerJState::KeepPowerOf(const BoosterState& ended) {
    const auto percentOf = [](const BoosterState& booster) {
        const BoosterData* data = booster.Proto();
        return data && data->BoosterName == BoosterName::PLAYER_POWER ? data->Value : 0;
    };
    const std::int64_t end = ended.GetExpireDate().unixMilliseconds;
    // Other boosters, and one that ended before the last power time, have hastened nothing that is
    // still to be given.
    if (percentOf(ended) == 0 || end <= _lastPowerTime) return;
    float others = 0;
    // The ended booster must already be over or out of this list, or it would count on both sides
    // of the ratio.
    for (const BoosterState& booster : BoosterStates)
        if (!booster.IsOver) others += percentOf(booster);
    // If the factors are 2 with the ended booster and 1 without it, 10 minutes up to its end
    // become 20, so the last power time moves 10 minutes back.
    const double stretch = double(PercentToFactor(others + percentOf(ended))) / PercentToFactor(others);
    SetLastPowerTime(end - std::llround(double(end - _lastPowerTime) * stretch));
}

SaleAnswer PlayerJState::BuyIncreasePowerToMax(const MoneyList& price) {
    const int missing = ConstantsLoader::Instance().Get().PowerMax - _power;
    // Nothing is missing, so the answer is Sold without a charge.
    if (missing <= 0) return SaleAnswer::Sold;
    return Sell({price, {}, [&] {
                     IncreasePower(missing, LogValues{{"gems_spent", std::int64_t(GetGemsCost(price))}});
                     Service<IGameLogging>().BalanceGet("0:0:0:" + std::to_string(missing), "fish_buy");
                     return true;
                 }});
}

} // namespace Purrfold
