// Draws what a reward gives this time: conditions, chances, weights and pools, then like things merged.
#pragma once

#include "data/formats/RewardData.h"

namespace Purrfold {

namespace RewardCompiler {

StuffList CompileRewardStuff(const RewardData& reward, const RewardOptions& options = {});
// One flat list: values whose conditions fail are left out, chance and weighted ones are rolled.
StuffList CollectStuffs(const StuffList& stuffs, const RewardOptions& options = {});
// The pools that a list of references yields.
std::vector<const MultiStuffData*> CollectMultiStuffs(const MultiStuffList& references);
StuffList CompileMultiStuff(const MultiStuffData& pool, const RewardOptions& options = {});

} // namespace RewardCompiler
} // namespace Purrfold
