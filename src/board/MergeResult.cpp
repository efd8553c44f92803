/*
 * Turns a list of merged items into what the merge leaves behind. DrawMergeResult asks a chooser
 * for names and sorts them into items, cats and bonuses, unpacking rewards on the way; its outcome
 * is drawn, so a merge calls it once and keeps the result. LikelyMergeResult works out the outcome
 * for previews from the tables alone, without the chooser. Both take their counts from YieldOf.
 */
#include "board/MergeResult.h"

#include "board/Merging.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"

namespace Purrfold {

namespace {

constexpr std::string_view catPrefix = "cat_";

void Append(StuffList& list, const StuffList& more) {
    list.insert(list.end(), more.begin(), more.end());
}

void AddCat(MergeResult& result, std::string_view name) {
    if (const CatData* cat = CatLoader::Instance().Get(name)) result.Cats.push_back(cat);
}

// The name of a cat, an item or a reward.
void AddNext(MergeResult& result, const std::string& name) {
    // The prefix is tested first, so such a name is never looked up as an item: cat_red goes to
    // the cats as red.
    if (name.starts_with(catPrefix)) return AddCat(result, std::string_view(name).substr(catPrefix.size()));
    if (const ItemData* item = ItemLoader::Instance().Get(name)) {
        result.Items.push_back(item);
        return;
    }
    const RewardData* reward = RewardNamed(name);
    if (!reward) return;
    for (const StuffPointer& stuff : RewardCompiler::CompileRewardStuff(*reward)) {
        if (const auto item = As<StuffItem>(stuff)) {
            // Cut off at 0, because a negative count would turn into a huge size.
            if (const ItemData* data = ItemLoader::Instance().Get(item->Name))
                result.Items.insert(result.Items.end(), std::size_t(std::max(0, item->GetCount())), data);
        } else if (const auto cat = As<StuffCat>(stuff)) {
            for (int i = cat->GetCount(); i > 0; --i)
                AddCat(result, cat->Name);
        } else {
            result.Bonuses.push_back(stuff);
        }
    }
}

} // namespace

MergeResult DrawMergeResult(const std::vector<const BoardItem*>& merged, const RewardOptions& options) {
    std::vector<MergeValues> values;
    for (const BoardItem* item : merged)
        values.push_back({item->Name(), item->Data->MergeResult.get(), item->Data->MergeBonusResult.get(),
                          item->Data->MergeCountBonus});
    const MergeResultChooser chooser(std::move(values));
    const MergeYield yield = YieldOf(int(merged.size()));

    MergeResult result;
    // The chooser is asked once per better item: with yield.next at 2, items and bonuses are both
    // fetched twice.
    for (int i = 0; i < yield.next; ++i) {
        for (const std::string& name : chooser.GetItems())
            AddNext(result, name);
        for (const std::string& name : chooser.GetBonuses())
            if (const RewardData* reward = RewardNamed(name))
                Append(result.Bonuses, RewardCompiler::CompileRewardStuff(*reward));
    }
    for (int i = 0; i < yield.same; ++i)
        result.Items.push_back(ItemLoader::Instance().Get(chooser.GetLesserItem()));
    // Count rewards come once for the whole merge, whatever the yield.
    for (const RewardData* reward : chooser.GetMergeCountRewards())
        Append(result.Bonuses, RewardCompiler::CompileRewardStuff(*reward, options));
    return result;
}

std::vector<LikelyItems> LikelyMergeResult(const std::vector<const BoardItem*>& merged) {
    const MergeYield yield = YieldOf(int(merged.size()));
    // The list must not be empty; its first item stands for all.
    const ItemData& first = *merged.front()->Data;
    const ItemData* next = nullptr;
    if (first.MergeResult && !first.MergeResult->List.empty()) {
        // Weight decides, and chance only between equal weights: (5, 0.2) beats (3, 0.9). Between
        // full equals the earlier entry wins.
        const auto likeliest = std::ranges::max_element(first.MergeResult->List, {}, [](const auto& entry) {
            return std::pair(entry.Weight, entry.Chance);
        });
        next = ItemLoader::Instance().Get(likeliest->Result);
    }
    return {{next, yield.next}, {&first, yield.same}};
}

} // namespace Purrfold
