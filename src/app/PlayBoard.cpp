#include "app/PlayBoard.h"

#include "engine/time/Scheduler.h"
#include "framework/windows/ScreenLocker.h"
#include "level/view/BoardScene.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/money/MaxMoney.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"
#include "ui/hud/Hud.h"

namespace Purrfold {

namespace {

// Saves from time to time; looking away from the game and closing it save as well.
struct AutoSave {
    Connection timer;
    AutoSave() {
        timer = Service<Scheduler>().Every(
            RealSeconds{300}, [] { Spawn(Service<ProgressSaver>().SaveAsync("Autosave")).Release(); });
    }
};

// What stands in the camp lets the player hold more; known before any money is given.
Task<> CountOnTheCamp() {
    MaxMoney::Instance().InitBaseValues();
    if (!LevelPersistence::IsSaveExists("Camp")) co_return;
    const auto camp = co_await LevelPersistence::GetInstanceAsync("Camp");
    MaxMoney::Instance().InitLevelValues(camp->State());
    BoughtCloudRegions::Instance().InitLevelValues(camp->State());
}

} // namespace

Task<> PlayBoard(std::string levelName) {
    co_await CountOnTheCamp();
    co_await PlayerPersistence::Instance().LoadAsync();
    Player().Init();
    co_await OpenBoardScene(std::move(levelName));
    co_await NextFrame();
    OpenHud();
    Service<AutoSave>();
    Service<IScreenLockerManager>().Unlock(LockerType::GameLoader);
}

} // namespace Purrfold
