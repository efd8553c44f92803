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

// What a choice chest offers; nothing when the reward holds no choice that the tables know.
struct Choice {
    StuffList Items;
    int Count = 0; // that the player may take
    MoneyList RerollCost;
};
std::optional<Choice> CompileChoiceStuff(const RewardData& reward, const RewardOptions& options = {});

// The values of one kind, and the rest.
template <class Kind> struct SplitList {
    std::vector<std::shared_ptr<const Kind>> Found;
    StuffList Rest;
};
template <class Kind> SplitList<Kind> SplitStuff(const StuffList& stuffs) {
    SplitList<Kind> split;
    for (const StuffPointer& stuff : stuffs)
        if (auto found = As<Kind>(stuff))
            split.Found.push_back(std::move(found));
        else
            split.Rest.push_back(stuff);
    return split;
}

void TestReward(std::string_view name); // for the developer's log

} // namespace RewardCompiler
} // namespace Purrfold
