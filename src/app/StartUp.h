// Starts the game's services behind the loading overlay. When one fails the player sees why and can try again.
#pragma once

#include "engine/time/Task.h"
#include "framework/startup/GameTask.h"

#include <functional>
#include <memory>

namespace Purrfold {

class StartUp {
public:
    // `begin` is called once, when everything is ready; the overlay is then still up.
    explicit StartUp(std::function<void()> begin);
    void Run();

private:
    void TryServices();
    Task<> AskForAnotherTry(std::string reason);

    std::function<void()> _begin;
    std::unique_ptr<GameTaskQueue> _queue;
    Lifetime _life;
    Lifetime _handlers;
};

} // namespace Purrfold
