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

// The likeliest outcome, kind by kind; none in the place of a reward or a cat.
struct LikelyItems {
    const ItemData* Data;
    int Count;
};
std::vector<LikelyItems> LikelyMergeResult(const std::vector<const BoardItem*>& merged);

} // namespace Purrfold
