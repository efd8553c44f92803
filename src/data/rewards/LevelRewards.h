// What finishing a level gives: `Data\level_rewards` and `Data\level_cycle_rewards`.
#pragma once

#include "data/formats/StuffMoney.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/RawTableLoader.h"

namespace Purrfold {

class StuffItem;

// What one finish gives, drawn.
struct CompiledLevelReward {
    StuffList Stuff;
    std::string TimedChest, TimedChestPreview;
    std::shared_ptr<const StuffItem> Item; // may be none
    bool Free = false;                     // the item costs nothing
    StuffList StuffPaidGift, StuffLevelCount, StuffPremium, StuffElite, StuffSuperElite;
};

struct LevelRewardData {
    std::string LevelName;
    StuffList Stuff;
    std::string TimedChest;        // a reward that holds the chest
    std::string TimedChestPreview; // the chest itself, an item; empty: none is shown or given
    std::string Item;              // a level item
    float ChanceFree = 0, ChancePaid = 0, ChanceChest = 0, ChanceVault = 0; // percent
    StuffList StuffPaidGift, LevelCountMultiStuff, StuffPremium, StuffElite, StuffSuperElite;
    std::vector<std::string> CycleRewards;
    std::vector<float> CatChances; // percent, for the board's cats in the result's order
    float DynamicItemChance = 0;
    IntRange DynamicItemsRange;

    CompiledLevelReward CompileStuff(const RewardOptions& options = {}) const;
    struct ItemDraw {
        std::shared_ptr<const StuffItem> Item;
        bool Free = false;
    };
    ItemDraw GetItem() const;
    static bool Chance(float chance);
    int GetDynamicItemsCount() const;
};

struct LevelCycleRewardData {
    std::string Name;
    int Steps = 0, StepsIncrease = 0;
    StuffList Stuff;
};

class LevelRewardLoader final : public CatalogueLoader<LevelRewardLoader>,
                                public RawTableLoader<LevelRewardData> {
public:
    LevelRewardLoader();

protected:
    std::optional<LevelRewardData> Read(const std::string& name, const TableRow& row) const override;
};

class LevelCycleRewardLoader final : public CatalogueLoader<LevelCycleRewardLoader>,
                                     public RawTableLoader<LevelCycleRewardData> {
public:
    LevelCycleRewardLoader();

protected:
    std::optional<LevelCycleRewardData> Read(const std::string& name, const TableRow& row) const override;
};

} // namespace Purrfold
