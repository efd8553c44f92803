// All that sets one level up, read from the tables of its folder.
#pragma once

#include "data/catalogue/CatData.h"
#include "data/catalogue/QuestData.h"
#include "data/catalogue/ShopData.h"

#include <optional>

namespace Purrfold {

class RewardChooserData;
class StuffHint;

// Sends rewards flying over the board in waves.
struct AutoAddData {
    const RewardData* Reward = nullptr;
    int SpawnDelay = 0; // seconds to the first wave
    int MinInterval = 0, MaxInterval = 0;
    int MinCount = 0, MaxCount = 0;
    int MinSpeed = 0, MaxSpeed = 0;
    float MinDelayWithinOneWave = 0, MaxDelayWithinOneWave = 0;
    bool Wiggle = false;
};

struct LevelData {
    CellCoords Center; // where the camera opens
    std::shared_ptr<const StuffHint> StartHint, FinishHint;
    int Power = 0;                                 // what starting costs
    int StarCount = 0;                             // what finishing gives
    int CampCountdown = -1, NurseryCountdown = -1; // 0: finishing opens it
    bool Draggable = false;                        // the camera may be dragged
    bool IsAutoFly = false;                        // the map moves on to it by itself
    std::vector<CatSpawnData> CatSpawns;
    std::vector<AutoAddData> AutoAdds;
    QuestMap Quests;
    std::vector<const ShopSlotData*> ShopSlots;

    // Each of these stands for the constant of the same name when it is none, 0 or -1.
    std::optional<std::vector<std::string>> FinishSeed;
    int MaxQuests = 0;
    int MergePointsBuyCount = -1;
    MoneyList MergePointsBuyCost;
    int MergeAutoRewardCount = -1;
    const RewardChooserData* MergeAutoRewardChooser = nullptr;

    int MergePoints = -1;                                   // -1: no limit
    const RewardChooserData* FinishRewardChooser = nullptr; // draws a gift with each win; none: no such gift
    CellCoords ResizeCoords;
    bool NeedResize = false;
    int CatBonusStamina = 0;
    bool LowPerformanceSearch = false;
    std::vector<EnemySpawnData> EnemySpawns;
    ConditionPointer ShopCondition, EventShopCondition;
    bool ShowMainQuest = false;
};

// An item that finishing a level can give, with its wrapped variants.
struct LevelItemData {
    std::string Name;
    MoneyList Cost;
    int CatPower = 0;
    std::string ChestName, VaultName;

    const ItemData* GetItem() const;
    const ItemData* GetChest() const;
    const ItemData* GetVault() const;
    int GetCostSortValue() const;
};

// One play of a level against the clock.
struct SpeedLevelData {
    std::string LevelName; // with ":" and the number of the play
    int Timeout = 0;       // seconds
    StuffList Stuff;
    MoneyList DuplicateCost;
    float OvertimeAmount = 0; // 0 or less: none is offered
    MoneyList OvertimeBaseCost;
    bool FreeOvertimeAllowed = false;
};

// How dead land of one grade looks and what healing it pays. Grades are named "s" and "d<count>".
struct DiedLandData {
    std::string GridName;
    int DeadLevel = 0;
    float DeadSaturation = 0, DeadTerrainBrightness = 0, DeadItemBrightness = 0;
    Color DeadColor;
    int DeadHP = 0, DeadRewardPoints = 0;
};

// The names of the sprites that draw one kind of ground.
struct TerrainTemplates {
    std::string top, right, bottom, left, wall, planeEven, planeOdd, topBorder, rightBorder, bottomBorder,
        leftBorder;
};
struct TerrainData {
    std::string Group;                                        // of pictures; several kinds may share one
    std::optional<TerrainTemplates> Templates, DeadTemplates; // none: nothing is painted
};

} // namespace Purrfold
