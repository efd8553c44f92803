// The windows around a level in play. Without any, everything goes on at once.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/time/Task.h"

#include <memory>

namespace Purrfold {

class StuffHint;
class World;
struct LevelProgressState;
struct SpeedLevelData;

class LevelScreens {
public:
    virtual ~LevelScreens() = default;

    // Before the first play of a board. Each ends when the player has seen it.
    virtual Task<> ShowSpeedLevelStart(World&, const SpeedLevelData&) { co_return; }
    virtual Task<> ShowHint(std::shared_ptr<const StuffHint>) { co_return; }
    virtual Task<> ShowMainQuest(World&) { co_return; }

    // True when the player takes more time.
    virtual Task<bool> OfferOvertime(const SpeedLevelData&, LevelProgressState&) { co_return false; }
    virtual void ShowFailed() {}
    virtual void ShowAlert(std::string_view /*text key*/) {} // a line over the board

    // The player has just come here. Ends when the loading screen is gone and it can be read.
    virtual Task<> ShowPlaceName(std::string) { co_return; }

    // The camera steps back: the whole island wakes up. Ends when that has been seen.
    virtual Task<> ShowBloom() { co_return; }

    // Of the win that waits in the player's state.
    virtual Task<> ShowScore() { co_return; }
    virtual void ShowResult();
};

} // namespace Purrfold
