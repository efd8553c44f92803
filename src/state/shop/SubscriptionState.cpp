#include "state/shop/SubscriptionState.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/StuffMoney.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

namespace {

constexpr std::int64_t day = 86400000; // milliseconds

int WholeDays(ServerTime from, ServerTime to) {
    return int((to.unixMilliseconds - from.unixMilliseconds) / day);
}

} // namespace

SubscriptionState::SubscriptionState(const SubscriptionOffer& offer)
    : PurchaseDateTime(Now().PlusDays(1))
    , SubscriptionId(offer.PresetId)
    , SubscriptionDuration(offer.Duration)
    , LastRewardDay(Now()) {}

void SubscriptionState::BeginInTime() {
    PurchaseDateTime.unixMilliseconds -= day;
    NotAfterNow(PurchaseDateTime);
    PurchaseDateTime.unixMilliseconds += day;
}

int SubscriptionState::DaysPassed() const {
    return WholeDays(PurchaseDateTime, Now());
}
int SubscriptionState::DaysLeft() const {
    return WholeDays(Now(), ServerTime(PurchaseDateTime).PlusDays(SubscriptionDuration));
}

std::optional<std::int64_t> SubscriptionState::NextSubscriptionRewardUTCSeconds() const {
    if (DaysLeft() <= 0) return std::nullopt;
    return ServerTime(PurchaseDateTime).PlusDays(DaysPassed() + 1).UnixSeconds();
}

void SubscriptionState::AddSubscription(const SubscriptionOffer& offer) {
    if (offer.PresetId != SubscriptionId) return LogError("You're trying to add wrong subscription!");
    SubscriptionDuration += offer.Duration;
}

bool SubscriptionState::CanBeBought(const SubscriptionOffer& offer) const {
    if (offer.PresetId != SubscriptionId) {
        LogError("You're checking wrong subscription!");
        return false;
    }
    return ConstantsLoader::Instance().Get().MaxSubsDuration >= DaysLeft() + offer.Duration;
}

int SubscriptionState::NewDays() const {
    const ServerTime now = Now();
    return now < ServerTime(PurchaseDateTime) ? 0 : WholeDays(LastRewardDay, now);
}

ServerTime SubscriptionState::NextDueDay() const {
    // A moment later: days are counted whole.
    return std::max(ServerTime(PurchaseDateTime), ServerTime(LastRewardDay).PlusDays(1)).PlusSeconds(1);
}

std::optional<std::string> SubscriptionState::DueDay() const {
    const int newDays = NewDays();
    if (newDays <= 0 || DaysLeft() < 0) return std::nullopt;
    return std::string(PaidDay) + std::to_string(SubscriptionId) + "_" +
           std::to_string(ServerTime(LastRewardDay).PlusDays(newDays).unixMilliseconds / day);
}

void SubscriptionState::RegisterVisit() {
    const int newDays = NewDays();
    if (newDays <= 0) return;
    ++DaysUsed;
    LastRewardDay = ServerTime(LastRewardDay).PlusDays(newDays);
    if (DaysLeft() < 0) return;
    if (const PresetData* preset = PresetsLoader::Instance().Get(SubscriptionId))
        Owe(ToStuffList(preset->Money), RewardSource::SUBSCRIPTION);
    Service<IGameLogging>().OnSubscriptionRewardReceived(*this);
    Service<GameWindows>().ShowSubscriptionRewards(*this);
}

} // namespace Purrfold
