// The presents for a growing collection: each row of the table waits at a number of opened cards. The last
// row is the end of the road and gives nothing.
#pragma once

#include "data/settings/DailySettings.h"

#include <vector>

namespace Purrfold {

// The stretch between two presents that the player is on.
struct CollectionSegment {
    int length = 0, position = 0;
    const CollectionRewardSettings* next = nullptr; // none on the way to the end

    bool operator==(const CollectionSegment&) const = default;
};

const std::vector<CollectionRewardSettings>& CollectionRewards(); // the table
CollectionSegment SegmentAt(const std::vector<CollectionRewardSettings>& rows, int opened);
// The presents that are reached on the way from one number of opened cards to another.
std::vector<const CollectionRewardSettings*> ReachedBetween(const std::vector<CollectionRewardSettings>& rows,
                                                            int before, int after);
// What can't be given now waits with the board.
void GiveCollectionReward(const CollectionRewardSettings& row);

} // namespace Purrfold
