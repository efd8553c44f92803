// The battle pass of an event: what its points earn, and what the screens ask about it.
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/debts/Debts.h"
#include "state/events/EventState.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

const RewardData* RewardState::Reward() const {
    return RewardLoader::Instance().Get(RewardName);
}

// Compiled at first use and then kept, so repeated calls show the same goods. An unknown reward
// name leaves the list empty, and callers must cope with that.
const StuffList& RewardState::Stuff() const {
    if (_stuff.empty())
        if (const RewardData* reward = Reward()) _stuff = RewardCompiler::CompileRewardStuff(*reward);
    return _stuff;
}

// The list is refilled in place: a reference got from Stuff() earlier now shows the new goods, and
// indexes into the old ones no longer fit.
void RewardState::RollStuff() {
    _stuff.clear();
    (void)Stuff();
}

namespace {
struct RewardGivenSignal : Signal<EventState&> {};

// try_emplace leaves a threshold that is already there alone, so a loaded slot keeps its received
// mark and its goods even if the table now names another reward. Stuff() is called at once to
// settle the goods when the slot is made.
void Fill(RewardTrack& track, const std::map<int, std::string>& rewards) {
    for (const auto& [threshold, reward] : rewards)
        if (RewardLoader::Instance().Get(reward))
            (void)track.try_emplace(threshold, reward).first->second.Stuff();
}
} // namespace

Signal<EventState&>& EventState::RewardGivenEvent() {
    return Service<RewardGivenSignal>();
}

void EventState::FillTracks() {
    const EventData* proto = Proto();
    if (!proto) return;
    Fill(Rewards, proto->Rewards);
    Fill(PremiumRewards, proto->PremiumRewards);
}

// The points are stored first because GiveReachedRewards reads them, and ProgressEvent comes last
// so that its listeners find the rewards already given. Lower points take no reward back.
void EventState::SetProgress(int points) {
    if (std::exchange(_progress, points) == points) return;
    GiveReachedRewards();
    ProgressEvent(points);
}

// Gives nothing by itself: UpdatePremiumRewardsOnSubscription has to follow for the premium
// rewards of slots already received.
void EventState::SetSubscribed(bool subscribed) {
    if (std::exchange(_subscribed, subscribed) != subscribed) SubscribedEvent();
}

void EventState::GiveReachedRewards() {
    Slots due;
    // Counts received slots too, so the log gets the place in the track: with thresholds 10, 20,
    // 30, progress 25 and the first one received, the slot at 20 is logged as index 1.
    int index = 0;
    for (auto& [threshold, reward] : Rewards) {
        if (threshold <= _progress && !reward.Recieved) {
            due.push_back(&reward);
            Service<IGameLogging>().OnEventRewardRecieved(Name, index, _progress, SecondsToEnd());
        }
        ++index;
    }
    if (_subscribed)
        for (auto& [threshold, reward] : PremiumRewards)
            if (threshold <= _progress && !reward.Recieved) due.push_back(&reward);
    if (due.empty()) return;
    // Set before Give, whose signal may lead listeners to ask about the event.
    Attended = true;
    Give(due);
}

// Goes by what was received on the free track, not by progress, so a reward bought short of its
// threshold brings its premium partner too. A premium slot without a free one at the same
// threshold is left out here.
void EventState::UpdatePremiumRewardsOnSubscription() {
    Slots due;
    if (_subscribed)
        for (const auto& [threshold, reward] : Rewards)
            if (const auto premium = PremiumRewards.find(threshold);
                reward.Recieved && premium != PremiumRewards.end() && !premium->second.Recieved)
                due.push_back(&premium->second);
    Attended = Attended || !due.empty();
    Give(due);
}

// Unlike Give, this neither raises RewardGivenEvent nor touches Attended. A slot already received
// is not owed again.
void EventState::GiveStuffByRewardState(EventRewardState& reward) {
    if (std::exchange(reward.Recieved, true)) return;
    Owe(reward.Stuff(), RewardSource::EVENTS);
}

// Joins the goods of all slots into one debt and one signal. A slot without goods is still marked,
// so it does not come up as due again.
void EventState::Give(const Slots& slots) {
    StuffList goods;
    for (EventRewardState* slot : slots) {
        slot->Recieved = true;
        goods.insert(goods.end(), slot->Stuff().begin(), slot->Stuff().end());
    }
    if (goods.empty()) return;
    Owe(goods, RewardSource::EVENTS);
    RewardGivenEvent()(*this);
}

// ---- What the screens ask

namespace {
// The first threshold strictly above the progress, else the last one; end() means an empty track.
// With 10, 20, 30, progress 20 finds 30, and so does 35.
auto NextAfter(const RewardTrack& track, int progress) {
    const auto next = track.upper_bound(progress);
    return next == track.end() && !track.empty() ? std::prev(next) : next;
}
} // namespace

const EventRewardState* EventState::GetNextReward() const {
    const auto next = NextAfter(Rewards, _progress);
    return next == Rewards.end() ? nullptr : &next->second;
}

// Below the first threshold there is nothing before it, so the first reward itself is returned.
// With 10, 20, 30, progress 5 gives the one at 10, and 35 gives the one at 20.
const EventRewardState* EventState::GetPrevReward() const {
    const auto next = NextAfter(Rewards, _progress);
    if (next == Rewards.end()) return nullptr;
    return next == Rewards.begin() ? &next->second : &std::prev(next)->second;
}

int EventState::GetNextRewardTargetProgress() const {
    const auto next = NextAfter(Rewards, _progress);
    return next == Rewards.end() ? 0 : next->first;
}

// Compares addresses, so the reward must be the slot inside Rewards; a copy of it yields 0.
int EventState::GetRewardTargetProgress(const EventRewardState& reward) const {
    const auto found =
        std::ranges::find_if(Rewards, [&](const auto& slot) { return &slot.second == &reward; });
    return found == Rewards.end() ? 0 : found->first;
}

int EventState::GetReceivedRewardsCount() const {
    const auto received = [](const auto& slot) { return slot.second.Recieved; };
    return int(std::ranges::count_if(Rewards, received) +
               (_subscribed ? std::ranges::count_if(PremiumRewards, received) : 0));
}

StuffPointer EventState::GetMainStuffForReward(const EventRewardState& reward) {
    for (const StuffPointer& stuff : reward.Stuff())
        if (stuff->Type == StuffItem::TYPE || stuff->Type == StuffCat::TYPE) return stuff;
    return nullptr;
}

// The track runs by rising threshold, so the cat that is overwritten last is the one of the
// highest threshold.
StuffPointer EventState::GetLastCatStuff() const {
    StuffPointer last;
    for (const auto& [_, reward] : Rewards)
        for (const StuffPointer& stuff : reward.Stuff())
            if (stuff->Type == StuffCat::TYPE) last = stuff;
    return last;
}

EventData::Interval EventState::GetRewardIntervalValues(int progress) const {
    const EventData* proto = Proto();
    return proto ? proto->GetRewardIntervalValues(progress) : EventData::Interval{};
}

} // namespace Purrfold
