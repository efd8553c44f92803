#include "state/shop/SubscriptionState.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/formats/StuffMoney.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"

#include <ctime>

namespace Purrfold {

namespace {

constexpr std::int64_t day = 86400000; // milliseconds

// Days are as long as his: also when summer time begins or ends.
std::int64_t OnHisWall(ServerTime moment) {
    const std::time_t seconds = moment.UnixSeconds();
    std::tm local{};
    ::localtime_r(&seconds, &local);
    return moment.unixMilliseconds + local.tm_gmtoff * 1000;
}
int WholeDays(ServerTime from, ServerTime to) {
    return int((OnHisWall(to) - OnHisWall(from)) / day);
}
ServerTime DaysLater(ServerTime from, int days) {
    const std::int64_t wall = OnHisWall(from) + days * day;
    ServerTime then = from.PlusDays(days);
    then.unixMilliseconds += wall - OnHisWall(then);
    // An hour that summer time leaves out: the day begins after it.
    then.unixMilliseconds += std::max<std::int64_t>(0, wall - OnHisWall(then));
    return then;
}

} // namespace

// From midnight to midnight where he is: who comes now earlier, now later misses no day.
SubscriptionState::SubscriptionState(const SubscriptionOffer& offer)
    : PurchaseDateTime(LocalMidnight(Now(), 1))
    , SubscriptionId(offer.PresetId)
    , SubscriptionDuration(offer.Duration)
    , LastRewardDay(DaysLater(PurchaseDateTime, -1)) {}

void SubscriptionState::BeginInTime() {
    PurchaseDateTime = FirstDay();
}

// When the clock shows a day before the purchase, it is wrong now or was it then. Until that is known the
// days go on from those that were paid.
ServerTime SubscriptionState::FirstDay() const {
    const ServerTime first = PurchaseDateTime;
    return first <= Now().PlusDays(1) ? first : DaysLater(LastRewardDay, 1 - DaysUsed);
}

int SubscriptionState::DayOf(ServerTime moment) const {
    const std::int64_t since = OnHisWall(moment) - OnHisWall(FirstDay());
    return int((since < 0 ? since - day + 1 : since) / day);
}
// Another device may not know of the summer time here, or know it better: its day can begin an hour before
// the same one here. What a clock that was ahead has left is no day's beginning.
int SubscriptionState::LastPaidDay() const {
    constexpr int hour = 3600, quarter = hour / 4 * 1000; // all clocks of the world differ by quarters
    const bool isBeginning =
        (LastRewardDay.unixMilliseconds - PurchaseDateTime.unixMilliseconds) % quarter == 0;
    return DayOf(ServerTime(LastRewardDay).PlusSeconds(isBeginning ? hour : 0));
}
ServerTime SubscriptionState::Today() const {
    return DaysLater(FirstDay(), DayOf(Now()));
}

int SubscriptionState::DaysPassed() const {
    return WholeDays(FirstDay(), Now());
}
int SubscriptionState::DaysLeft() const {
    return std::min(SubscriptionDuration + 1, WholeDays(Now(), DaysLater(FirstDay(), SubscriptionDuration)));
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
    return Now() < FirstDay() ? 0 : DayOf(Now()) - LastPaidDay();
}

ServerTime SubscriptionState::NextDueDay() const {
    // A moment later: days are counted whole.
    return DaysLater(FirstDay(), std::max(0, LastPaidDay() + 1)).PlusSeconds(1);
}

bool SubscriptionState::HasPaidAll() const {
    return DaysLeft() < 0 || LastPaidDay() >= SubscriptionDuration - 1;
}

std::optional<std::string> SubscriptionState::DueDay() const {
    if (NewDays() <= 0 || DaysLeft() < 0) return std::nullopt;
    return std::string(PaidDay) + std::to_string(SubscriptionId) + "_" +
           std::to_string(FirstDay().unixMilliseconds / day + DayOf(Now()));
}

void SubscriptionState::RegisterVisit() {
    if (NewDays() <= 0) return;
    LastRewardDay = Today();
    ++DaysUsed;
    if (DaysLeft() < 0) return;
    if (const PresetData* preset = PresetsLoader::Instance().Get(SubscriptionId))
        Owe(ToStuffList(preset->Money), RewardSource::SUBSCRIPTION);
    Service<IGameLogging>().OnSubscriptionRewardReceived(*this);
    Service<GameWindows>().ShowSubscriptionRewards(*this);
}

} // namespace Purrfold
