// Cats of one name that stand near each other merge when the player puts one of them down there.
#pragma once

#include "data/RewardOptions.h"
#include "data/formats/MergeResultData.h"
#include "data/formats/RewardData.h"

#include <cstdint>
#include <vector>

namespace Purrfold {

class Cat;
class WorldAgents;

namespace CatMerging {

constexpr int MIN_COUNT_TO_MERGE = 3, MAX_COUNT_TO_MERGE = 5;
constexpr float MERGE_DISTANCE = 75; // units, from one cat of the chain to the next

// What a table of merge results names this time; unknown names are logged and left out.
RewardList DrawRewards(const MergeResultPointer& table);
// Those that merge now, this one first; empty when there are too few.
std::vector<std::int64_t> FindPartners(const WorldAgents& agents, const Cat& putDown);
// All of them go, and what they become appears there. Does nothing when one has left meanwhile.
bool Merge(WorldAgents& agents, const std::vector<std::int64_t>& cats, CellCoords at);

} // namespace CatMerging
} // namespace Purrfold
