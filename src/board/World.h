// A board in play with all its parts: made when its scene opens, gone when the scene closes. Start reading
// here.
//
// The parts know each other through it and stand in the order in which they start.
#pragma once

#include "board/Board.h"
#include "board/BoardTimers.h"
#include "board/Clouds.h"
#include "board/Collecting.h"
#include "board/DeadLand.h"
#include "board/FlyingGifts.h"
#include "board/Hand.h"
#include "board/ItemAging.h"
#include "board/ItemStores.h"
#include "board/Merging.h"
#include "board/Selection.h"
#include "board/WorldBubbles.h"
#include "board/WorldItems.h"
#include "board/WorldPlayer.h"
#include "engine/time/Task.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

struct LevelData;
struct SpeedLevelData;

class World;

// For those above the board: a service that outlives every board.
struct WorldSignals {
    Signal<World&> opened;  // all of it counts
    Signal<World&> closing; // the last moment at which it stands
};

class World {
    // Takes it from the context when it goes, also when it could not be built.
    struct Known {
        World& world;
        ~Known();
    };
    const Known _known{*this};

public:
    // The current location must name the level and its saved state.
    World();
    ~World();
    static World* Find(); // none while no board is shown

    const std::string levelName;
    LevelJState& levelState;
    const LevelData& levelData;
    const bool isFirstLoad; // it was built just now

    Board board;
    BoardTimers timers;
    Selection selection;
    WorldPlayer player;
    Clouds clouds;
    WorldBubbles bubbles;
    WorldItems items;
    Collecting collecting;
    ItemStores stores;
    ItemAging aging;
    FlyingGifts gifts;
    DeadLand deadLand;
    Merging merging;
    Hand hand;

    // Whoever lives here has moved in: from now on each save has the board. Saves before had the player
    // without what it brought him.
    void JoinTheSave() const;
    // The player has read the start windows. A board that was played before starts by itself.
    void StartLevel();
    bool IsStarted() const { return _isStarted; }

    Task<> SaveAsync(bool toCloud); // when the application pauses and before the board is left

    int GetCoveredLandCount() const; // healed land on which something stands

    // Tells the player why not, and gives the reason back.
    Refusal Refuse(Refusal why, ItemId item = ItemId::None, std::optional<CellCoords> cell = {});
    // An act for the reports: "MERGE" becomes "MERGE_CAMP", "MERGE_NURSERY" or "MERGE_LEVEL".
    void Report(std::string act, LogValues values);
    void Report(std::string act, const ItemData& item);

private:
    void PrepareProgress();

    bool _isStarted = false;
    Connection _removing, _turningBack;
};

} // namespace Purrfold
