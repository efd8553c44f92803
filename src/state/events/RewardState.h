// A saved slot for one reward. What the reward gives is drawn once and kept, so that what was shown is what
// is given.
#pragma once

#include "state/save/StuffForm.h"

#include <map>

namespace Purrfold {

struct RewardData;

class RewardState {
public:
    RewardState() = default; // to be read
    explicit RewardState(std::string rewardName)
        : RewardName(std::move(rewardName)) {}

    std::string RewardName;
    bool Recieved = false;

    const RewardData* Reward() const; // none when the table has lost it
    const StuffList& Stuff() const;   // drawn at the first asking
    void RollStuff();

    template <class Archive> void Fields(Archive& a) {
        a("RewardName", RewardName);
        a("Recieved", Recieved);
        a("Stuff", _stuff);
    }

private:
    mutable StuffList _stuff;
};

// One on the way of an event's battle pass.
class EventRewardState final : public RewardState {
public:
    using RewardState::RewardState;

    std::vector<int> DoubleIndexes; // which of its stuff the spins after the event have doubled
    void ResetDoubleIndexes() { DoubleIndexes.clear(); }

    template <class Archive> void Fields(Archive& a) {
        RewardState::Fields(a);
        a("DoubleIndexes", DoubleIndexes);
    }
};

using RewardTrack = std::map<int, EventRewardState>; // by the progress that earns them

} // namespace Purrfold
