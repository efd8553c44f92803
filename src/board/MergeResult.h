// What one merge yields, drawn once: new items, cats and bonuses.
#pragma once

#include "board/BoardItem.h"
#include "data/formats/StuffBase.h"

#include <vector>

namespace Purrfold {

struct CatData;

struct MergeResult {
    std::vector<const ItemData*> Items; // the better ones first, then those that come back
    std::vector<const CatData*> Cats;
    StuffList Bonuses;
};

MergeResult DrawMergeResult(const std::vector<const BoardItem*>& merged, const RewardOptions& options);

// What the likeliest result needs room for; null for a reward or a cat.
std::vector<const ItemData*> LikelyMergeResult(const std::vector<const BoardItem*>& merged);

} // namespace Purrfold
