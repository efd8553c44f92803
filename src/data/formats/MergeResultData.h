// A table of names to be drawn from, such as what three merged items turn into: "yarn_2:100:3", a line each.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

struct RewardData;
class RewardChooserRangeData;

class MergeResultData {
public:
    struct Item {
        std::string Result; // an item or a reward, as the column means
        float Chance = 100; // percent
        float Weight = 0;
        bool operator==(const Item&) const = default;
    };

    explicit MergeResultData(std::vector<Item> list = {})
        : List(std::move(list)) {}

    const std::vector<Item> List;

    // Drawn anew: all guaranteed names, at most one of the weighted ones, and the chance ones that passed.
    std::vector<std::string> Get(const std::function<bool(const Item&)>& condition = {}) const;
    // One of those, or the empty text.
    std::string GetOne() const;
    std::string ToString() const;
};
using MergeResultPointer = std::shared_ptr<const MergeResultData>;

// What an item brings to a merge, from its catalogue record.
struct MergeValues {
    std::string currentItem;
    const MergeResultData* mergeResult = nullptr;
    const MergeResultData* mergeBonusResult = nullptr;
    const RewardChooserRangeData* mergeCountBonus = nullptr;
};

// Draws what a merge yields. Each question picks one of the merged items anew and asks its tables.
class MergeResultChooser {
public:
    explicit MergeResultChooser(std::vector<MergeValues> items)
        : Items(std::move(items)) {}

    const std::vector<MergeValues> Items; // at least one

    std::vector<std::string> GetItems() const;
    std::vector<std::string> GetBonuses() const;
    std::string GetLesserItem() const;
    std::vector<const RewardData*> GetMergeCountRewards() const;

private:
    const MergeValues& GetRandomItem() const;
};

} // namespace Purrfold
