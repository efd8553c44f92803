#include "data/check/CheckData.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Pointers.h"
#include "engine/platform/AppWindow.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Interface.h"
#include "level/WorldRewards.h"
#include "level/view/BoardScene.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/money/MaxMoney.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

#include <string_view>

using namespace Purrfold;

namespace {

struct LocalSaver final : ProgressSaver {
    Task<> SaveAsync(std::string, int, bool) override {
        co_await PlayerPersistence::Instance().SaveAsync();
        co_await (co_await LevelPersistence::GetInstanceAsync(Service<Location>().Level()))->SaveAsync();
    }
};

Task<> Open(std::string board) {
    co_await PlayerPersistence::Instance().LoadAsync();
    co_await OpenBoardScene(std::move(board));
}

// One board alone, without anything around it.
void PlayBoard(GameContext& context, const std::string& board) {
    context.Bind<ServerClock>(std::make_unique<SyncedClock>());
    context.Bind<ProgressSaver>(std::make_unique<LocalSaver>());
    BindSettings(context);
    for (ISettings* settings : AllSettings(context))
        settings->Initialize();
    BindSavedState(context);
    BindWorld(context);
    MaxMoney::Instance().InitBaseValues();
    StartDrawing();
    AppWindow window({});
    Service<Pointers>();
    Stage& stage = Service<Stage>();
    Spawn(Open(board)).Release();
    while (!window.IsClosing()) {
        stage.Frame(window.NextFrame());
        Painter& painter = window.Begin(Color::FromBytes(84, 196, 214));
        Service<WorldView>().Paint(painter);
        Service<Interface>().Paint(painter);
        window.Show();
    }
    stage.TellQuit();
}

} // namespace

int main(int argc, char** argv) {
    if (argc > 1 && std::string_view(argv[1]) == "--check-data") return RunDataCheck();
    GameContext context;
    PlayBoard(context, argc > 2 && std::string_view(argv[1]) == "--board" ? argv[2] : "level_1");
}
