/*
 * Starts the program: answers the command-line requests that need no game, takes the data folder,
 * binds the services and runs the loop. The order matters: the folder is locked before the logger,
 * the resources and the drawing are started, and the saves are finished before the lock goes. The
 * exit code is 2 for a command line that cannot be read, and 1 for a start or a run that fails.
 */
#include "app/Bindings.h"
#include "app/CheckGame.h"
#include "app/CommandLine.h"
#include "app/GameLoop.h"
#include "app/StartUp.h"
#include "cloud/standin/RunServers.h"
#include "device/notifications/DesktopNotifications.h"
#include "engine/base/GameContext.h"
#include "engine/draw/Drawing.h"
#include "engine/files/DataFolder.h"
#include "engine/files/FileLogger.h"
#include "engine/files/FolderLock.h"
#include "engine/files/Resources.h"
#include "engine/platform/Wishes.h"
#include "state/save/Saves.h"
#ifdef PURRFOLD_WORKBENCH
#include "workbench/Workbench.h"
#endif

#include <chrono>
#include <cstdio>
#include <thread>

using namespace Purrfold;

namespace {

// Two games on one save would wipe each other's progress. One that was just closed lets go at once, another
// shows its window.
std::unique_ptr<FolderLock> TakeOver(const std::filesystem::path& folder) {
    // With 50 milliseconds between them, 100 tries wait about five seconds.
    constexpr int tries = 100; // its farewell may take some seconds
    auto lock = std::make_unique<FolderLock>(folder);
    if (lock->IsTaken()) WishToSee(lock->Holder());
    for (int i = 0; i < tries && lock->IsTaken(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        lock = std::make_unique<FolderLock>(folder);
    }
    // It may still be taken when the tries run out, so the caller has to ask IsTaken.
    return lock;
}

} // namespace

int main(int argc, char** argv) {
    const auto command = ParseCommandLine({argv + 1, argv + argc});
    if (!command) {
        std::fprintf(stderr, "%s\n%s", command.Reason().c_str(), CommandLineHelp);
        return 2;
    }
    // fputs returns a negative number on failure, so the exit code is 0 when the help was written
    // and 1 when not.
    if (command->showHelp) return std::fputs(CommandLineHelp, stdout) < 0;
    if (command->checkData) return RunDataCheck();
    if (!command->servers.empty()) return RunServers(command->servers);

    HearWishes();
    GameContext context;
    const auto& folder = Service<DataFolder>().Path();
    if (command->showNotices) return ShowLeftNotices();
    const auto lock = TakeOver(folder);
    if (lock->IsTaken())
        return std::fputs("Purrfold runs already; its window comes to the front.\n", stderr), 1;
    Service<FileLogger>();
    if (const auto anything = Service<Resources>().LoadText("Data\\constants"); !anything) {
        std::fprintf(stderr, "The game's files are missing: %s\n", anything.Reason().c_str());
        return 1;
    }
    StartDrawing();
    BindServices(context);
#ifdef PURRFOLD_WORKBENCH
    if (!command->game.picture) BindWorkbench(context);
#endif
    if (!command->game.picture) context.Bind<LocalNotifications>(std::make_unique<DesktopNotifications>());
    StartUp startUp([&] { return command->Begin(); });
    startUp.Run();
    const bool isWell = RunGameLoop(command->game);
    // The lock lives until main returns, so the folder is still held here.
    Service<Saves>().Finish();
    return isWell ? 0 : 1;
}
