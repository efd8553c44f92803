// On the counter of the merges that are left: without any the level is lost.
#pragma once

#include "board/World.h"
#include "engine/scene/Component.h"

namespace Purrfold {

class StepsBar final : public Component {
public:
    void OnUpdate() override {
        World* world = World::Find();
        const bool isOut = world && world->levelState.MergePoints() == 0 && !world->levelState.IsFinished;
        if (!isOut || world->merging.IsResting()) { // the last drop may still merge on, and win it
            _failing = {};
            _isWatching = true;
        } else if (std::exchange(_isWatching, false)) {
            _failing =
                Service<Scheduler>().After(GameSeconds{1.5}, [world, wasFailed = world->levelState.IsFailed] {
                    if (world->levelState.IsFailed == wasFailed) world->player.FailLevel();
                });
        }
    }

private:
    bool _isWatching = true;
    Connection _failing;
};

} // namespace Purrfold
