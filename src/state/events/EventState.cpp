/*
 * Carries one event from its creation or loading to its removal from the save, judging by table
 * dates and clock whether it runs, is over or may go. LookAtClock has to run before IsClockDoubted
 * or IsSpinTime is asked, since both depend on the day it stores. Most setters swap their flag
 * first and return when nothing changed, so a repeated call logs and signals nothing.
 * ProceedRemove ends the path by collecting what is open and leaving the list.
 */
#include "state/events/EventState.h"

#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/PresetsLoader.h"
#include "state/Clock.h"
#include "state/ServerDay.h"
#include "state/events/EventEnding.h"
#include "state/events/EventStateList.h"
#include "state/outside/Purchases.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

EventState::EventState(std::string name)
    : Name(std::move(name))
    , CreateTime(NowSeconds()) {
    FillTracks();
}

// Connections and timers are not in the save, so every loaded shop item is followed again here.
void EventState::AfterLoad() {
    GiveReachedRewards();
    for (const auto& [_, item] : _shopItems)
        FollowShopItem(*item);
    SetFreeTimer();
    FillTracks(); // thresholds that the table has got since
}

const EventData* EventState::Proto() const {
    return EventsLoader::Instance().Get(Name);
}

// Negative once the end has passed, and 0 when the table no longer has the event.
std::int64_t EventState::SecondsToEnd() const {
    const EventData* proto = Proto();
    return proto ? (proto->EndDate.unixMilliseconds - Now().unixMilliseconds) / 1000 : 0;
}

void EventState::SetEntered() {
    if (std::exchange(_entered, true)) return;
    Service<IGameLogging>().OnEventStart(Name, SecondsToEnd());
}

// The flag is set even if the event was never entered, so entering it later brings no end report
// either.
void EventState::SetFinishLogged() {
    if (std::exchange(_finishLogged, true) || !_entered) return;
    Service<IGameLogging>().OnEventEnd(Name, EventQuestCounter, OpenedKeyAreasCount);
}

// NoteFinish leaves a counter with the player that outlives this object; without it UpdateStates
// could begin the same event again when a clock is set back.
void EventState::SetConfirmedFinish(bool confirmed) {
    if (std::exchange(_confirmedFinish, confirmed) == confirmed) return;
    if (const EventData* proto = Proto(); confirmed && proto) EventStateList::NoteFinish(*proto);
    ConfirmFinishEvent();
}

void EventState::SetSpinRewardCollected() {
    if (std::exchange(_spinRewardCollected, true)) return;
    Service<IGameLogging>().OnEventDoubleRewards(Name, SpinGemsSpent, SpinCounter);
}

// A clock that was set back brings no event to its end.
bool EventState::IsSpinTime() const {
    const EventData* proto = Proto();
    // A pass without a gift so far must not end with one visit by a wrong clock.
    const bool isPassOver = _subscribed && (!IsClockDoubted() || Service<ServerClock>().IsTold());
    // An event that is gone from the table counts as over, so its spins can still be collected.
    return (Attended || isPassOver) && !_confirmedFinish &&
           !(proto && (proto->WithinLifeTime() || proto->IsInFuture()));
}

bool EventState::IsLive() const {
    const EventData* proto = Proto();
    return IsSpinTime() || (proto && proto->WithinLifeTime());
}

// The first spin costs Cost, the second CostRespin, and later ones add CostProgress for each
// further spin. With fixed amounts of 10 and 5 and a top of 18, SpinCounter 3 gives 10 + 5 * 2 =
// 20, cut to 18. Money that MaxCost does not name has no top. Without CostProgress every spin
// costs Cost.
MoneyList EventState::GetCostWithProgress() const {
    const EventData* proto = Proto();
    if (!proto) return {};
    if (proto->CostProgress.empty() || SpinCounter <= 0) return proto->Cost;
    std::map<MoneyName, int> price;
    for (const StuffMoney& first : proto->CostRespin)
        price[first.Name] += first.GetCount();
    for (const StuffMoney& growth : proto->CostProgress)
        price[growth.Name] += growth.MultiplyCount(SpinCounter - 1);
    for (const StuffMoney& top : proto->MaxCost)
        if (const auto found = price.find(top.Name); found != price.end())
            found->second = std::min(found->second, top.GetCount());
    MoneyList list;
    for (const auto& [name, amount] : price)
        list.emplace_back(name, amount);
    return list;
}

// Paid for in time, and still on its way.
bool EventState::IsPassAwaited() const {
    // Needs a table entry; CanBeRemoved has checked for one before it asks.
    const PresetData* pass = Proto()->Preset();
    return pass && Service<Purchases>().MayStillCome(pass->StoreID);
}

void EventState::LookAtClock() {
    const EventData* proto = Proto();
    // Stores the first day seen outside the event's time. Seen on day 100, it is doubted on 100
    // and believed on 101; a clock that falls back to 99 moves the mark to 99, and the doubt
    // starts over.
    if (!proto || proto->WithinLifeTime())
        _outsideSince = 0;
    else if (const auto today = DayOf(NowSeconds()); _outsideSince == 0 || _outsideSince > today)
        _outsideSince = today;
}
bool EventState::IsClockDoubted() const {
    return _outsideSince == DayOf(NowSeconds());
}

// UpdateStates uses Proto() unchecked after a false answer, so a missing table entry must give
// true. An event that seems to lie ahead is kept if it was entered or has a stake, as the clock
// may have been set back. One that is over also waits for a pass that may still arrive.
bool EventState::CanBeRemoved() const {
    const EventData* proto = Proto();
    if (!proto) return true;
    if (proto->IsInFuture()) return _confirmedFinish || !(HasStake() || _entered);
    if (!proto->WithinLifeTime()) return (_confirmedFinish || !HasStake()) && !IsPassAwaited();
    // An event of this name ran before, and this is what remains of it.
    return CreateTime < proto->AnnounceDate.UnixSeconds();
}

// After CanBeRemoved has agreed, IsSpinTime can still hold only for an event missing from the
// table, as the other cases are confirmed, without stake or not over. Forget comes last because it
// may drop the list's hold on this object.
void EventState::ProceedRemove() {
    SetFinishLogged();
    if (IsSpinTime()) EventEnding::Collect(*this); // spins that were paid for and never collected
    _following.Clear();
    _freeTimers.Clear();
    Player().EventStates->Forget(shared_from_this());
}

template <class Archive> void EventState::Fields(Archive& a) {
    a("Name", Name);
    a("CreateTime", CreateTime);
    a("ConfirmedFinish", _confirmedFinish);
    a("Entered", _entered);
    a("FinishLogged", _finishLogged);
    a("EventQuestCounter", EventQuestCounter);
    a("OpenedKeyAreasCount", OpenedKeyAreasCount);
    a("LastRewardGiveShownIndex", LastRewardGiveShownIndex);
    a("LastPremiumRewardGiveShownIndex", LastPremiumRewardGiveShownIndex);
    a("Attended", Attended);
    a("Progress", _progress);
    a("PointsSpent", PointsSpent);
    a("Rewards", Rewards);
    a("PremiumRewards", PremiumRewards);
    a("EventShopItemStates", _shopItems);
    a("SpinCounter", SpinCounter);
    a("SpinGemsSpent", SpinGemsSpent);
    a("SpinRewardCollected", _spinRewardCollected);
    a("Counters", Counters);
    a("Subscribed", _subscribed);
    a("OutsideSince", _outsideSince);
    // The value is derived from the tracks, so it is written but never read back.
    if constexpr (!Archive::IsReading) {
        const bool complete = IsAllTargetsComplete(); // for whoever looks into the file
        a("IsAllTargetsComplete", complete);
    }
}
// The template's body is in this source file, so other sources can link only to the archives
// instantiated here.
template void EventState::Fields(JsonWriter&);
template void EventState::Fields(JsonReader&);

} // namespace Purrfold
