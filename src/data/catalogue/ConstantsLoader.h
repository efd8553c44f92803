// The game's tuning values and what a new player starts with.
//
// "Data\constants" has a second reader, the settings provider, with defaults and keys of its own; the game
// asks whichever it needs.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/tables/CatalogueLoader.h"

#include <optional>

namespace Purrfold {

class RewardChooserData;

struct ConstantsData {
    float PowerSpeed = 1; // power regained in a day
    int PowerMax = 0;     // 0 or less: no cap
    int MaxQuests = 0;
    int MaxActiveCats = 0;
    std::string PlayEnableQuest; // finishing it enables the play button
    std::vector<std::string> FinishLevelSeed;
    int MergePointsBuyCount = 0;
    MoneyList MergePointsBuyCost;
    int MergeAutoRewardCount = 0;
    const RewardChooserData* MergeAutoRewardChooser = nullptr;
    std::optional<std::string> DefaultLanguageCode;
    std::string DefaultCatTypeFromPortals;
    int HoursBeforeEndEvent = 0;
    int BonusesRefreshTimeInSeconds = 3600;
    int MaxSubsDuration = 90;        // days
    int CollectPriorityMin = 0;      // above it an item counts as forgotten
    float CollectPrioritySpeed = 10; // seconds between two rises of an item's priority
    MoneyList PricePowerPerUnit;
    int CampStartCellsCount = 0, CampTotalCellsCount = 0;
    int CatPowerVisiblePercent = 0; // of a cloud's power, from which on the cloud is shown
    std::string BankVideoPlacementName;
    int MaxExternalSpawnTimeIntervals = 5; // that a store may catch up
    std::string StackAmountDescriptionKey = "stack_amount_description";
};

class ConstantsLoader : public CatalogueLoader<ConstantsLoader> {
public:
    ConstantsLoader();
    const ConstantsData& Get() const { return Constants; }

    ConstantsData Constants;
};

struct PlayerData {
    MoneyList Money, MaxMoney;
    int CatPower = 0, CatPowerLevel = 0, Power = 0, StarCount = 0;
    bool IsPlayEnabled = false, IsCampEnabled = false, IsNurseryEnabled = false, IsSoundEnabled = false;
};

class PlayerLoader : public CatalogueLoader<PlayerLoader> {
public:
    PlayerLoader();
    const PlayerData& Get() const { return _player; }

private:
    PlayerData _player;
};

} // namespace Purrfold
