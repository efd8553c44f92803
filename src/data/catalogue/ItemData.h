// The description of one kind of board item.
#pragma once

#include "data/catalogue/CatalogueEntry.h"

namespace Purrfold {

struct AviaryData;
class RewardChooserRangeData;
struct RewardData;

struct ItemData final : CatItemData {
    SpriteHolder Image;
    int Width = 1, Height = 1, Size = 1; // cells

    MergeResultPointer CollectResult; // what cats carry away
    float CollectTime = 0;
    FloatRange CollectCooldown;
    int CollectPriority = 0;
    bool ForceCollect = false;

    std::string MergeGroup;
    float MergeTime = 0;
    const RewardChooserRangeData* MergeCountBonus = nullptr;

    MergeResultPointer DropReward; // what a tap gives
    FloatRange DropRewardCooldown;
    bool DropRewardCooldownVisible = false;
    MoneyList DropRewardCost;
    std::string FirstDropReward;

    bool Disposable = false, Draggable = false, TapConfirm = false;
    bool InCollection = false;
    bool OffGrid = false;
    int Durability = 0;
    FloatRange DurabilityRestore;
    float BubbleScale = 0;

    const AviaryData* Aviary = nullptr;
    std::vector<std::string> AviaryStateNames;

    FloatRange FadeTime;
    bool FadeTimerVisible = false;
    MergeResultPointer FadeReward;

    // Names of rewards; empty for none.
    std::string InternalSpawnReward, ExternalSpawnReward, UpgradeReward, CreateReward, BreakIntoReward;
    MoneyList MaxMoneyBonus;
    std::string UpgradeItemName;
    MoneyList UpgradeCost;
    std::string BuildItemName;
    float BuildTime = 0;

    int HealthPower = 0;
    bool EnemyBreakable = false, CatBreakable = false;
    IntRange BreakRewardCount;

    // Seconds from that moment, always the same: a countdown tells the truth also after a visit elsewhere.
    float GetCooldown(std::int64_t since) const;
    float GetFadeTime(std::int64_t since) const;
    // Seconds, drawn anew each time.
    float GetDurabilityRestoreCooldown() const;
    float GetCollectCooldown() const;

    const RewardData* GetInternalSpawnReward() const;
    const RewardData* GetExternalSpawnReward() const;
    const RewardData* GetUpgradeReward() const;
    const RewardData* GetCreateReward() const;
    const RewardData* GetFirstDropReward() const;
    const RewardData* GetBreakReward() const;

    std::string GetTemplate() const override { return "Prefabs/Items/" + Name; }
};

} // namespace Purrfold
