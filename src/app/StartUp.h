// Starts the game's services behind the loading overlay. When one fails the player sees why and can try
// again.
#pragma once

#include "engine/time/Task.h"
#include "framework/startup/GameTask.h"

#include <functional>
#include <memory>

namespace Purrfold {

class StartUp {
public:
    // `begin` is called when everything is ready; the overlay is then still up. When it fails the player sees
    // that too, and can try again.
    explicit StartUp(std::function<Task<>()> begin);
    void Run();

private:
    void TryServices();
    Task<> Begin();
    void Fail(const std::string& reason);
    Task<> AskForAnotherTry(std::string reason);

    std::function<Task<>()> _begin;
    std::unique_ptr<GameTaskQueue> _queue;
    Lifetime _life;
    Lifetime _handlers;
};

} // namespace Purrfold
