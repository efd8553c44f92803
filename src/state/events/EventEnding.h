// What an event still has for the player when it is over: the rewards that he missed, for a price each, and
// spins that double some of those that he got. All of it is marked and owed in one step.
#pragma once

#include "state/events/EventState.h"
#include "state/money/Sale.h"

namespace Purrfold {

namespace EventEnding {

// The next one of the free track that was not reached; nullptr when he has them all.
EventRewardState* FindMissed(EventState& event);
MoneyList PriceOf(const EventState& event, const EventRewardState& missed); // drawn
SaleAnswer BuyMissed(EventState& event, EventRewardState& missed, const MoneyList& price);

// One thing of a reward that the player got, and that a spin may double.
struct Spinnable {
    EventRewardState* reward;
    int index; // in its stuff
    bool IsDoubled() const;
};
std::vector<Spinnable> Spinnables(EventState& event);
bool AreAllDoubled(const std::vector<Spinnable>& all); // another spin would change nothing
SaleAnswer Spin(EventState& event, const MoneyList& price);
// Gives what the last spin doubled. The player is done with the event then.
void Collect(EventState& event);

} // namespace EventEnding

} // namespace Purrfold
