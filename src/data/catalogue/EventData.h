// Live events and season passes: when they run, what they ask and what they pay.
#pragma once

#include "data/catalogue/CellTypes.h"

#include <map>

#include <string>
#include <utility>
#include <vector>

namespace Purrfold {

struct PresetData;
struct IAPSettings;

struct EventData {
    std::string Name, LevelName;
    ServerTime StartDate, EndDate, AnnounceDate;
    int StarsToEnable = 0, CatPower = 0;
    SpriteHolder ResourceImage, CampImage;
    Color CampTimerColor;
    SpriteHolder AnnounceImage, MainRewardImage;
    int PresetID = 0;
    // Progress thresholds, rising, and the names of their rewards.
    std::map<int, std::string> Rewards, PremiumRewards;
    int DoubleStuffCount = 0;
    MoneyList Cost, CostRespin, CostProgress, MaxCost, DefaultBringToCampCost; // of the spins

    bool IsAvailable() const;
    bool IsAnnounced() const;
    bool WithinLifeTime() const; // announced or running
    bool OnlyNeedStars() const;
    bool IsInFuture() const;
    bool IsEnoughCatPower() const;
    const PresetData* Preset() const;

    struct Interval {
        int Progress = 0; // into the interval
        int Length = 0;   // 0 past the last threshold: show it as full
        int Reached = 0;  // thresholds
        bool operator==(const Interval&) const = default;
        float Part() const { return Length > 0 ? float(Progress) / float(Length) : 1.f; }
    };
    Interval GetRewardIntervalValues(int currentProgress) const;
};

enum class SeasonSubscriptionType { NONE, GOLD, PLATINUM };

struct SeasonData {
    std::string Name;
    ServerTime StartDate, EndDate;
    int CatPower = 0, StarsToEnable = 0;
    std::string Description;
    int GoldPresetID = 0, PlatinumPresetID = 0, UpgradePresetID = 0;
    std::string IntroImage, Icon, WindowImage;
    int SubsGoldSalePercent = 0, SubsPlatinumSalePercent = 0;

    bool IsEnoughStars() const;
    bool IsEnoughCatPower() const;
    bool IsAvailable() const;
    bool CanBeAnnounced() const; // it runs, and only cat power is missing
    bool OnlyNeedStars() const;
    bool OnlyNeedCatPower() const;

    const IAPSettings* GoldIAPSettings() const;
    const IAPSettings* PlatinumIAPSettings() const;
    const IAPSettings* UpgradeIAPSettings() const;
    bool HasProductId(const std::string& productId) const;
    std::pair<const IAPSettings*, SeasonSubscriptionType>
    GetIAPDataByProductId(const std::string& productId) const;
};

} // namespace Purrfold
