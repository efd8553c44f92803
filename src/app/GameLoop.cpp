#include "app/GameLoop.h"

#include "engine/base/Log.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/platform/AppWindow.h"
#include "engine/platform/DisplayEnd.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Interface.h"
#include "state/save/Saves.h"

#include <cstdio>
#include <cstdlib>

namespace Purrfold {

namespace {

// Not by the usual way out: other threads still run, so nothing may be taken apart.
void EndWithoutDisplay() {
    std::fputs("The display went away.\n", stderr);
    if (Service<ProgramEnd>().isBetweenFrames) Guard("GameLoop", [] { Service<Saves>().Finish(); });
    std::_Exit(EXIT_FAILURE);
}

} // namespace

bool RunGameLoop(const GameOptions& options) {
    ProgramEnd& end = Service<ProgramEnd>();
    WhenDisplayEnds(EndWithoutDisplay);
    AppWindow window({.size = options.windowSize, .isHidden = options.picture.has_value()});
    Service<Pointers>();
    Stage& stage = Service<Stage>();
    const auto paint = [&] {
        constexpr Color sea = Color::FromBytes(88, 199, 235);
        Painter& painter = window.Begin(sea);
        Service<WorldView>().Paint(painter);
        Service<Interface>().Paint(painter);
    };
    bool isPictureSaved = !options.picture;
    while (!window.IsClosing() && !end.isWanted) {
        const RealSeconds passed = window.NextFrame();
        end.isBetweenFrames = false;
        stage.Frame(passed);
        end.isBetweenFrames = true;
        if (options.picture) {
            if (Service<Clocks>().Real().value < options.pictureAfter) continue;
            paint();
            isPictureSaved = window.Capture().Save(*options.picture);
            break;
        }
        paint();
        window.Show();
    }
    end.isBetweenFrames = false;
    stage.TellQuit();
    stage.Frame({0}); // what quitting began may end
    // Who leaves the scene may still need the services.
    stage.ChangeScene("End", [](Scene&) {});
    stage.Frame({0});
    return isPictureSaved;
}

} // namespace Purrfold
