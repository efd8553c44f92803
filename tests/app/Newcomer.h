// Somebody who never played before, in the whole game with its windows.
#pragma once

#include "app/IslandTurns.h"
#include "app/RoadGame.h"

namespace Purrfold {

class Newcomer {
public:
    explicit Newcomer(RoadGame& game)
        : _game(game) {}

    // One thing after another, about as fast as people do it. False: he gave up.
    bool Win(const std::string& level) {
        constexpr int patience = 800;
        for (moves = 0; moves < patience; ++moves) {
            CloseWindows();
            World* world = World::Find();
            if (!world || Player().GetLevelByName(level)->Count() > 0) return true;
            if (world->levelState.IsFailed) return false;
            if (world->IsStarted() && !_turns.Act(*world)) ++waited;
            _game.Frames(8, 0.2);
        }
        return false;
    }
    int moves = 0, waited = 0;

private:
    void CloseWindows() {
        for (const char* button : {"StartLevelWindow/Window/Buttons/Start", "QuestInfoWindow/Window/Close",
                                   "SuggestOvertimeWindow/Window/Close"})
            if (_game.Find(button)) _game.Tap(button);
        if (_game.Find("HintWindow")) _game.Tap("HintWindow");
    }

    RoadGame& _game;
    IslandTurns _turns;
};

} // namespace Purrfold
