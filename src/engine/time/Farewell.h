// What still has to leave this machine when the player closes the game: for that it lives on for some
// seconds, unseen. Whoever has something to send adds it when `Stage::quitting` is told, or as soon as it is
// on its way, and can't rely on its arrival.
#pragma once

#include "engine/time/Task.h"

#include <vector>

namespace Purrfold {

class Farewell {
public:
    void Add(Task<> task) { _running.push_back(Spawn(std::move(task))); }
    bool IsOver() const {
        return std::ranges::none_of(_running, [](const Connection& task) { return task.IsConnected(); });
    }

private:
    std::vector<Connection> _running;
};

} // namespace Purrfold
