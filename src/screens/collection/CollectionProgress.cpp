#include "screens/collection/CollectionProgress.h"

#include "board/rewards/WorldRewards.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/Log.h"

namespace Purrfold {

CollectionSegment SegmentAt(const std::vector<CollectionRewardSettings>& rows, int opened) {
    int start = 0;
    for (const CollectionRewardSettings& row : rows) {
        if (row.KnownItemsCount > opened) return {row.KnownItemsCount - start, opened - start, &row};
        start = row.KnownItemsCount;
    }
    return {};
}

std::vector<const CollectionRewardSettings*> ReachedBetween(const std::vector<CollectionRewardSettings>& rows,
                                                            int before, int after) {
    std::vector<const CollectionRewardSettings*> reached;
    for (const CollectionRewardSettings& row : rows)
        if (row.KnownItemsCount > before && row.KnownItemsCount <= after) reached.push_back(&row);
    return reached;
}

void GiveCollectionReward(const CollectionRewardSettings& row) {
    if (const RewardData* reward = RewardLoader::Instance().Get(row.RewardName))
        WorldRewards::Instance().GiveAndForget({reward}, RewardSource::ITEM_COLLECTION);
    else
        LogError("[ItemCollection] no reward " + row.RewardName);
}

} // namespace Purrfold
