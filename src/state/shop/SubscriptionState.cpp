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
    PurchaseDateTime = FirstDay();
}

// When the clock shows a day before the purchase, it is wrong now or was it then. Until that is known the
// days go on from those that were paid.
ServerTime SubscriptionState::FirstDay() const {
    const ServerTime first = PurchaseDateTime;
    return first <= Now().PlusDays(1) ? first : ServerTime(LastRewardDay).PlusDays(1 - DaysUsed);
}

int SubscriptionState::DaysPassed() const {
    return WholeDays(FirstDay(), Now());
}
int SubscriptionState::DaysLeft() const {
    return std::min(SubscriptionDuration + 1, WholeDays(Now(), FirstDay().PlusDays(SubscriptionDuration)));
}

std::optional<std::int64_t> SubscriptionState::NextSubscriptionRewardUTCSeconds() const {
    if (DaysLeft() <= 0) return std::nullopt;
    return NextDueDay().UnixSeconds();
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
    return now < FirstDay() ? 0 : WholeDays(LastRewardDay, now);
}

ServerTime SubscriptionState::NextDueDay() const {
    // A moment later: days are counted whole.
    return std::max(FirstDay(), ServerTime(LastRewardDay).PlusDays(1)).PlusSeconds(1);
}

bool SubscriptionState::HasPaidAll() const {
    return DaysLeft() < 0 || ServerTime(LastRewardDay) >= FirstDay().PlusDays(SubscriptionDuration - 1);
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
