// The player's side of a board in play: merge points, and the power that comes back with time.
#pragma once

#include "data/formats/StuffKinds.h"
#include "engine/base/Connection.h"

namespace Purrfold {

class LevelJState;
class RewardChooserData;
class World;
struct LevelData;

class WorldPlayer {
public:
    explicit WorldPlayer(World& world);

    // ---- Merge points: what drops cost on some levels. -1 is no limit.
    bool CheckMergePoints() const;
    void TakeMergePoints(int points);
    void AddMergePoints(int points);
    void FailLevel(); // they are used up
    int GetMergePointsBuyCount() const;
    const MoneyList& GetMergePointsBuyCost() const;
    bool CanBuyMergePoints() const;
    bool BuyMergePoints();

    // What every drop gives on top.
    int GetMergeAutoRewardCount() const;
    const RewardChooserData* GetMergeAutoRewardChooser() const;

private:
    World& _world;
};

// Gives the player power for the time that has passed, in the camp, the nursery and on the map.
class PowerReplenishment {
public:
    void Start(); // also when the application comes back
    void Stop();
    static MoneyList GetIncreasePowerToMaxPrice();

private:
    void GiveWhatIsDue();

    Connection _next;
};

} // namespace Purrfold
