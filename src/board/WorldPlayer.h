// The player's side of a board in play: merge points, which drops cost on some levels.
#pragma once

#include "data/formats/StuffMoney.h"

namespace Purrfold {

class RewardChooserData;
class World;

class WorldPlayer {
public:
    explicit WorldPlayer(World& world)
        : _world(world) {}

    bool CheckMergePoints() const; // -1 is no limit
    void TakeMergePoints(int points);
    void AddMergePoints(int points);
    void FailLevel(); // none are left; who has won already loses nothing

    int GetMergePointsBuyCount() const;
    const MoneyList& GetMergePointsBuyCost() const;
    bool AreMergePointsOffered() const; // once, when the level is lost without them
    bool CanBuyMergePoints() const;     // and the wallet has their price
    bool BuyMergePoints();

    // What every drop gives on top.
    int GetMergeAutoRewardCount() const;
    const RewardChooserData* GetMergeAutoRewardChooser() const;

private:
    bool HasWon() const;

    World& _world;
};

} // namespace Purrfold
