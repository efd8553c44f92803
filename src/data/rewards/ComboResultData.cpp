/*
 * Picks the reward for a combo by its length and looks it up by name in the reward catalogue.
 */
#include "data/rewards/ComboResultData.h"

#include "data/rewards/RewardLoader.h"

#include <algorithm>

namespace Purrfold {

const RewardData* ComboResultData::GetReward(int count) const {
    if (Rewards.empty() || count < 1) return nullptr;
    // With three rewards, a count of 2 takes index 1, and a count of 5 is lowered to 3 and takes
    // index 2.
    return RewardLoader::Instance().Get(Rewards[std::min(std::size_t(count), Rewards.size()) - 1]);
}

std::string ComboResultData::ToString() const {
    std::string text;
    for (const std::string& reward : Rewards)
        text += (text.empty() ? "" : ",") + reward;
    return text;
}

} // namespace Purrfold
