/*
 * Draws names from weighted tables, and picks which merged item's tables to ask. MergeResultData
 * filters its list and leaves the drawing to DrawClasses; MergeResultChooser adds the choice of an
 * item before it.
 */
#include "data/formats/MergeResultData.h"

#include "data/formats/Draw.h"
#include "data/formats/RewardChoosers.h"

namespace Purrfold {

std::vector<std::string> MergeResultData::Get(const std::function<bool(const Item&)>& condition) const {
    // Pointers into List spare copying the items, and they hold because List is const and outlives
    // the call.
    std::vector<const Item*> entries;
    for (const Item& item : List)
        if (!condition || condition(item)) entries.push_back(&item);
    std::vector<std::string> names;
    // Draw returns its vector by value, so the loop keeps it alive after the DrawClasses object is
    // gone.
    for (const Item* item : DrawClasses(entries).Draw())
        names.push_back(item->Result);
    return names;
}

std::string MergeResultData::GetOne() const {
    const auto names = Get();
    if (names.empty()) return "";
    // The second choice is made only among the names that came through the draw.
    return names.size() == 1 ? names[0] : names[std::size_t(Service<Random>().Range(0, int(names.size())))];
}

std::string MergeResultData::ToString() const {
    std::string text;
    for (const Item& item : List)
        text += (text.empty() ? "" : ",") + item.Result + ":" + NumberText(item.Chance) + ":" +
                NumberText(item.Weight);
    return text;
}

const MergeValues& MergeResultChooser::GetRandomItem() const {
    // Items must not be empty, as `at` throws for an index outside it.
    return Items.at(std::size_t(Service<Random>().Range(0, int(Items.size()))));
}

std::vector<std::string> MergeResultChooser::GetItems() const {
    const auto* table = GetRandomItem().mergeResult;
    return table ? table->Get() : std::vector<std::string>();
}

std::vector<std::string> MergeResultChooser::GetBonuses() const {
    const auto* table = GetRandomItem().mergeBonusResult;
    return table ? table->Get() : std::vector<std::string>();
}

std::string MergeResultChooser::GetLesserItem() const {
    return GetRandomItem().currentItem;
}

std::vector<const RewardData*> MergeResultChooser::GetMergeCountRewards() const {
    const auto* chooser = GetRandomItem().mergeCountBonus;
    // The number of merged items decides the reward: three items ask for Choose(3), whichever item
    // was picked.
    return chooser ? chooser->Choose(int(Items.size())) : RewardList();
}

} // namespace Purrfold
