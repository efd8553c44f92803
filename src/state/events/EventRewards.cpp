// The battle pass of an event: what its points earn, and what the screens ask about it.
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "state/events/EventState.h"
#include "state/outside/GameLogging.h"
#include "state/outside/Rewards.h"

namespace Purrfold {

const RewardData* RewardState::Reward() const {
    return RewardLoader::Instance().Get(RewardName);
}

const StuffList& RewardState::Stuff() const {
    if (_stuff.empty())
        if (const RewardData* reward = Reward()) _stuff = RewardCompiler::CompileRewardStuff(*reward);
    return _stuff;
}

void RewardState::RollStuff() {
    _stuff.clear();
    (void)Stuff();
}

namespace {
struct RewardGivenSignal : Signal<EventState&> {};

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

void EventState::SetProgress(int points) {
    if (std::exchange(_progress, points) == points) return;
    GiveReachedRewards();
    ProgressEvent(points);
}

void EventState::SetSubscribed(bool subscribed) {
    if (std::exchange(_subscribed, subscribed) != subscribed) SubscribedEvent();
}

void EventState::GiveReachedRewards() {
    Slots due;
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
    Attended = true;
    Give(std::move(due), [this](bool given) {
        if (given) RewardGivenEvent()(*this);
    });
}

void EventState::UpdatePremiumRewardsOnSubscription(std::function<void()> completeCallback) {
    Slots due;
    if (_subscribed)
        for (const auto& [threshold, reward] : Rewards)
            if (const auto premium = PremiumRewards.find(threshold);
                reward.Recieved && premium != PremiumRewards.end() && !premium->second.Recieved)
                due.push_back(&premium->second);
    Attended = Attended || !due.empty();
    Give(std::move(due), [this, completeCallback](bool given) {
        if (given) RewardGivenEvent()(*this);
        if (completeCallback) completeCallback();
    });
}

TaskSource<bool> EventState::GiveStuffByRewardStateAsync(EventRewardState& reward) {
    TaskSource<bool> done;
    Slots due;
    if (!reward.Recieved) due.push_back(&reward);
    Give(std::move(due), [done](bool given) { done.Complete(given); });
    return done;
}

// Marks first, so that nothing is given twice, and takes the marks back when the goods did not arrive.
void EventState::Give(Slots slots, std::function<void(bool given)> whenDone) {
    StuffList goods;
    for (EventRewardState* slot : slots) {
        slot->Recieved = true;
        goods.insert(goods.end(), slot->Stuff().begin(), slot->Stuff().end());
    }
    if (goods.empty()) return whenDone(false);
    // Holds on to this state: the event may be dropped meanwhile.
    Spawn([]([[maybe_unused]] auto self, Slots marked, StuffList stuff,
             std::function<void(bool)> tell) -> Task<> {
        const bool given = co_await DeliverToCamp(stuff, RewardSource::EVENTS);
        if (!given)
            for (EventRewardState* slot : marked)
                slot->Recieved = false;
        tell(given);
    }(shared_from_this(), std::move(slots), std::move(goods), std::move(whenDone)))
        .Release();
}

// ---- What the screens ask

namespace {
auto NextAfter(const RewardTrack& track, int progress) {
    const auto next = track.upper_bound(progress);
    return next == track.end() && !track.empty() ? std::prev(next) : next;
}
} // namespace

const EventRewardState* EventState::GetNextReward() const {
    const auto next = NextAfter(Rewards, _progress);
    return next == Rewards.end() ? nullptr : &next->second;
}

const EventRewardState* EventState::GetPrevReward() const {
    const auto next = NextAfter(Rewards, _progress);
    if (next == Rewards.end()) return nullptr;
    return next == Rewards.begin() ? &next->second : &std::prev(next)->second;
}

int EventState::GetNextRewardTargetProgress() const {
    const auto next = NextAfter(Rewards, _progress);
    return next == Rewards.end() ? 0 : next->first;
}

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
