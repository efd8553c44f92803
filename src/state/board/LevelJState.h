// Everything saved about one board: a level, the camp, the nursery or an event's level.
#pragma once

#include "state/board/BubbleState.h"
#include "state/board/CloudRegion.h"
#include "state/board/FieldState.h"
#include "state/entities/AutomergerState.h"
#include "state/entities/EnemyState.h"
#include "state/player/Counters.h"
#include "state/quests/QuestState.h"
#include "state/shop/ShopState.h"

#include <functional>

namespace Purrfold {

struct LevelProgressState;

class LevelJState final : public ISubscription, public IQuestStateContainer, public ICounterContainer {
public:
    static constexpr PropertyName TimeoutProperty{"Timeout"};
    static constexpr PropertyName PointsProperty{"Points"};
    static constexpr PropertyName StarCountProperty{"StarCount"};
    static constexpr PropertyName MergePointsProperty{"MergePoints"};
    static constexpr PropertyName InitProperty{"Init"};
    static constexpr PropertyName IsFinishedProperty{"IsFinished"};
    static constexpr PropertyName IsFailedProperty{"IsFailed"};

    static constexpr int CONFIG_VERSION = 1;

    LevelJState() = default; // to be read
    explicit LevelJState(Purrfold::ShopState shop);

    int ConfigVersion = CONFIG_VERSION;
    StateFactoryCollection<ItemState> Items;
    StateFactoryCollection<CatState> Cats;
    StateFactoryCollection<AutomergerState> Automergers;
    StateFactoryCollection<CatHouseState> CatHouses;
    StateFactoryCollection<EnemyState> Enemies;
    std::vector<std::string> CatNames; // nicknames in use

    // The grid, by column and row; empty until the board is first built.
    Matrix<FieldState> FieldMatrix;
    std::optional<std::vector<CloudRegion>> CloudRegions;
    Matrix<int> CloudRegionMatrix; // for a cell under a cloud: which region

    std::vector<std::shared_ptr<BubbleState>> Bubbles;
    std::vector<BubbleItemData> UnknownItems; // no table has their names; they come back when one has again
    StuffList PendingRewards;                 // given while the board was not on screen
    std::vector<std::string> FinishRewards;
    std::vector<std::int64_t> ForgottenItems; // that wait long to be collected
    int Time = 0;                             // seconds played
    bool IsFinished = false, IsFailed = false;
    int MergePointsBoughtCount = 0;
    Purrfold::ShopState ShopState;
    bool EverInitialized = false; // its scene was started at least once
    bool AwaitsStart = false;     // it was built, and its start windows are still to come

    // Each tells its name when it is set.
    int Timeout() const { return _timeout; } // seconds left; -1: it ran out
    void SetTimeout(int seconds);
    int Points() const { return _points; }
    void SetPoints(int points);
    int StarCount() const { return _starCount; }
    void SetStarCount(int stars);
    int MergePoints() const { return _mergePoints; } // -1: the board has no limit
    void SetMergePoints(int points);
    bool Initialized() const { return _initialized; } // in this run; not saved
    void SetInitialized(bool initialized);            // tells "Init"

    // The level's end and return, for the board and for the player's record of it.
    void SetFinished(LevelProgressState& progress);
    void SetFailed(LevelProgressState& progress);
    void SetActive(LevelProgressState& progress);

    // Of those that pass, the one that has been waiting with the least priority; none when nothing is
    // forgotten.
    std::shared_ptr<ItemState> GetForgottenItem(const std::function<bool(const ItemState&)>& test = {});
    void Log() const;

    template <class Archive> void Fields(Archive& a);

private:
    void UpdateConfigVersion();

    int _timeout = 0, _points = 0, _starCount = 0, _mergePoints = -1;
    bool _initialized = false;
    std::int64_t _lastForgottenItemsSort = 0; // server seconds
};

} // namespace Purrfold
