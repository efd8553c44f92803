#include "app/Bindings.h"
#include "app/CommandLine.h"
#include "app/GameLoop.h"
#include "app/StartUp.h"
#include "data/check/CheckData.h"
#include "engine/base/GameContext.h"
#include "engine/draw/Drawing.h"
#include "engine/files/Resources.h"

#include <cstdio>

using namespace Purrfold;

int main(int argc, char** argv) {
    const auto command = ParseCommandLine({argv + 1, argv + argc});
    if (!command) {
        std::fprintf(stderr, "%s\n%s", command.Reason().c_str(), CommandLineHelp);
        return 2;
    }
    if (command->showHelp) return std::fputs(CommandLineHelp, stdout) < 0;
    if (command->checkData) return RunDataCheck();

    GameContext context;
    if (const auto anything = Service<Resources>().LoadText("Data\\constants"); !anything) {
        std::fprintf(stderr, "The game's files are missing: %s\n", anything.Reason().c_str());
        return 1;
    }
    StartDrawing();
    BindServices(context);
    StartUp startUp([&] { return command->Begin(); });
    startUp.Run();
    return RunGameLoop(command->game) ? 0 : 1;
}
