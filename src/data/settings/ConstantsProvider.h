// The tuning values that services go by. "Data\constants" has a second reader in the catalogue, with defaults
// of its own. Here an unknown key is an error.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/settings/Settings.h"

namespace Purrfold {

class RewardChooserData;

struct ConstantsSettings {
    float PowerSpeed = 1;
    int PowerMax = 0;
    int MaxQuests = 0;
    int MaxActiveCats = 0;
    std::string PlayEnableQuest;
    std::vector<std::string> FinishLevelSeed;
    int MergePointsBuyCount = 0;
    MoneyList MergePointsBuyCost;
    int MergeAutoRewardCount = 0;
    const RewardChooserData* MergeAutoRewardChooser = nullptr;
    std::string DefaultLanguageCode;
    int CollectPriorityMin = 0;
    float CollectPrioritySpeed = 0;
    MoneyList PricePowerPerUnit;
    int CatPowerVisiblePercent = 0;
    int CampStartCellsCount = 0, CampTotalCellsCount = 0;
    std::string DefaultCatTypeFromPortals;
    int HoursBeforeEndEvent = 0;                     // when the event's end is announced
    std::int64_t BonusesRefreshTimeInSeconds = 3600; // of the store presets' rotating gifts
    std::string BankVideoPlacementName;
    int MaxExternalSpawnTimeIntervals = 5;
    int MaxSubsDuration = 90;
    std::string StackAmountDescriptionKey = "stack_amount_description";
    int DailyQuestsMainTypeCount = 4, DailyQuestsBonusTypeCount = 1;
    int DailyQuestsCalendarRewardsUnlockCatPower = 25;
};

class IConstantsProvider : public ISettings {
public:
    virtual const ConstantsSettings& Get() const = 0;
};

class CSVResourceConstantsProvider final : public SettingsProvider<IConstantsProvider> {
public:
    const ConstantsSettings& Get() const override { return _constants; }

protected:
    void Load() override;

private:
    ConstantsSettings _constants;
};

} // namespace Purrfold
