#include "app/GameLoop.h"

#include "engine/base/Log.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/platform/AppWindow.h"
#include "engine/platform/DisplayEnd.h"
#include "engine/platform/Wishes.h"
#include "engine/scene/Stage.h"
#include "engine/time/Farewell.h"
#include "engine/ui/Interface.h"
#include "framework/windows/ScreenLocker.h"
#include "state/save/Saves.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace Purrfold {

namespace {

// Not by the usual way out: other threads still run, so nothing may be taken apart.
void EndWithoutDisplay() {
    std::fputs("The display went away.\n", stderr);
    if (Service<ProgramEnd>().isBetweenFrames) Guard("GameLoop", [] { Service<Saves>().Finish(); });
    std::_Exit(EXIT_FAILURE);
}

// Who opens the game again meanwhile is not kept waiting.
void SayFarewell(Stage& stage) {
    using namespace std::chrono;
    const auto latest = steady_clock::now() + seconds(3);
    while (!Service<Farewell>().IsOver() && steady_clock::now() < latest && !TakeWishToBeSeen()) {
        std::this_thread::sleep_for(milliseconds(5));
        stage.Frame({0});
    }
}

} // namespace

bool RunGameLoop(const GameOptions& options) {
    ProgramEnd& end = Service<ProgramEnd>();
    WhenDisplayEnds(EndWithoutDisplay);
    auto window = std::make_unique<AppWindow>(
        AppWindow::Options{.size = options.windowSize, .isHidden = options.picture.has_value()});
    Service<Pointers>();
    Stage& stage = Service<Stage>();
    const auto paint = [&] {
        constexpr Color sea = Color::FromBytes(88, 199, 235);
        Painter& painter = window->Begin(sea);
        Service<WorldView>().Paint(painter);
        Service<Interface>().Paint(painter);
    };
    bool isPictureSaved = !options.picture;
    double seen = 0; // for so many seconds nothing has covered the game
    while (!window->IsClosing() && !end.isWanted) {
        const RealSeconds passed = window->NextFrame();
        end.isBetweenFrames = false;
        stage.Frame(passed);
        end.isBetweenFrames = true;
        if (options.picture) {
            // Without a window no frame waits for the next one, but the game for its files.
            const bool isLoading = Service<IScreenLockerManager>().IsLocked();
            if (isLoading) std::this_thread::sleep_for(std::chrono::milliseconds(5));
            seen = isLoading ? 0 : seen + passed.value;
            if (seen < options.pictureAfter) continue;
            paint();
            isPictureSaved = window->Capture().Save(*options.picture);
            break;
        }
        if (window->IsMinimised()) continue;
        paint();
        window->Show();
    }
    end.isBetweenFrames = false;
    window.reset();
    stage.TellQuit();
    stage.Frame({0}); // what quitting began may end
    // Who leaves the scene may still need the services.
    stage.ChangeScene("End", [](Scene&) {});
    stage.Frame({0});
    SayFarewell(stage);
    return isPictureSaved;
}

} // namespace Purrfold
