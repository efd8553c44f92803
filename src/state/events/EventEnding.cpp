/*
 * Sells what an ended event still has to offer and closes it. FindMissed picks a free-track slot,
 * PriceOf sets its price, and BuyMissed marks and owes it inside the callback handed to Sell. Spin
 * records its choice in the DoubleIndexes of the rewards, so each new spin replaces the last one.
 * Collect reads those indexes, owes the extra goods and sets the flag that makes later spins
 * answer false.
 */
#include "state/events/EventEnding.h"

#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/StuffExt.h"
#include "engine/base/Random.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"

#include <algorithm>

namespace Purrfold::EventEnding {

EventRewardState* FindMissed(EventState& event) {
    for (auto& [_, reward] : event.Rewards)
        if (!reward.Recieved) return &reward;
    return nullptr;
}

// A first thing that is a known level item costing more than 1 gem sets its own price: 5 gems are
// kept, 1 gem falls back to the event's default cost. The result is drawn, so hand the same list
// to BuyMissed.
MoneyList PriceOf(const EventState& event, const EventRewardState& missed) {
    const StuffPointer first = missed.Stuff().empty() ? nullptr : missed.Stuff().front();
    const auto* named = dynamic_cast<const StuffNameCount*>(first.get());
    const LevelItemData* item = named ? LevelItemLoader::Instance().Get(named->Name) : nullptr;
    if (item && GetGemsCost(item->Cost) > 1) return FixPrice(item->Cost);
    return event.Proto() ? FixPrice(event.Proto()->DefaultBringToCampCost) : MoneyList();
}

SaleAnswer BuyMissed(EventState& event, EventRewardState& missed, const MoneyList& price) {
    return Sell({price, "event_end", [&] {
                     if (missed.Recieved) return false;
                     // Premium slots pair with free ones by equal threshold, not by position.
                     const int threshold = event.GetRewardTargetProgress(missed);
                     event.GiveStuffByRewardState(missed);
                     const auto premium = event.PremiumRewards.find(threshold);
                     if (event.Subscribed() && premium != event.PremiumRewards.end())
                         event.GiveStuffByRewardState(premium->second);
                     return true;
                 }});
}

bool Spinnable::IsDoubled() const {
    return std::ranges::find(reward->DoubleIndexes, index) != reward->DoubleIndexes.end();
}

// Only received rewards of the free track take part. The index counts all of the reward's stuff,
// also things without a view, so it fits Stuff() directly.
std::vector<Spinnable> Spinnables(EventState& event) {
    std::vector<Spinnable> all;
    for (auto& [_, reward] : event.Rewards)
        for (std::size_t i = 0; reward.Recieved && i < reward.Stuff().size(); ++i)
            if (StuffExt::HasView(*reward.Stuff()[i])) all.push_back({&reward, int(i)});
    return all;
}

// True for an empty list as well, so Spin also refuses when there is nothing to double.
bool AreAllDoubled(const std::vector<Spinnable>& all) {
    return std::ranges::all_of(all, &Spinnable::IsDoubled);
}

SaleAnswer Spin(EventState& event, const MoneyList& price) {
    return Sell({price, "event_spin", [&] {
                     std::vector<Spinnable> all = Spinnables(event);
                     if (event.SpinRewardCollected() || !event.Proto()) return false;
                     if (AreAllDoubled(all)) return false;
                     for (auto& [_, reward] : event.Rewards)
                         reward.ResetDoubleIndexes();
                     const auto count = std::size_t(std::max(0, event.Proto()->DoubleStuffCount));
                     // Draws without repeats: with 5 things and a count of 2, the first pick comes
                     // from place 0 onward and the second from place 1 onward.
                     for (std::size_t i = 0; i < std::min(count, all.size()); ++i) {
                         std::swap(all[i],
                                   all[std::size_t(Service<Random>().Range(int(i), int(all.size())))]);
                         all[i].reward->DoubleIndexes.push_back(all[i].index);
                     }
                     ++event.SpinCounter;
                     event.SpinGemsSpent += GetGemsCost(price);
                     return true;
                 }});
}

void Collect(EventState& event) {
    if (!event.SpinRewardCollected()) {
        StuffList doubled;
        for (const Spinnable& one : Spinnables(event))
            if (one.IsDoubled()) doubled.push_back(one.reward->Stuff()[std::size_t(one.index)]);
        // Marked before the goods are owed, so a second call gives nothing more but still confirms
        // the finish.
        event.SetSpinRewardCollected();
        Owe(doubled, RewardSource::EVENTS);
        if (!doubled.empty()) Service<GameWindows>().ShowGifts(doubled);
    }
    event.SetConfirmedFinish(true);
    Service<ProgressSaver>().Ask();
}

} // namespace Purrfold::EventEnding
