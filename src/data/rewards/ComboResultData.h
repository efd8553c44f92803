// The rewards for 1, 2, 3 and more merges that follow one drop.
#pragma once

#include <string>
#include <vector>

namespace Purrfold {

struct RewardData;

struct ComboResultData {
    std::vector<std::string> Rewards;

    // For a combo of so many merges, at least 1; longer ones get the last reward.
    const RewardData* GetReward(int count) const;
    std::string ToString() const;
};

} // namespace Purrfold
