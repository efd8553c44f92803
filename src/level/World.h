// A board in play with all its parts. Made when its scene opens, gone when the scene closes.
//
// Start reading here; the parts are in the order in which they start.
#pragma once

#include "board/Board.h"
#include "board/Clouds.h"
#include "board/DeadLand.h"
#include "board/Hand.h"
#include "board/Merging.h"
#include "board/WorldBubbles.h"
#include "board/WorldItems.h"
#include "engine/time/Task.h"
#include "level/WorldPlayer.h"

namespace Purrfold {

struct LevelData;

class World {
public:
    // The current location must name the level and its state.
    World();
    ~World();
    static World* Find(); // none while no board is shown

    const std::string levelName;
    LevelJState& levelState;
    const LevelData& levelData;
    const bool isFirstLoad;

    Board board;
    WorldPlayer player;
    WorldBubbles bubbles;
    WorldItems items;
    DeadLand deadLand;
    Clouds clouds;
    Merging merging;
    Hand hand;

    // The start windows are done, or there were none: from now on the board is saved.
    void StartLevel();
    bool IsStarted() const { return _isStarted; }
    Signal<> BeforeSave; // units write their positions into their states
    Task<> SaveAsync(bool toCloud);

private:
    bool _isStarted = false;
};

} // namespace Purrfold
