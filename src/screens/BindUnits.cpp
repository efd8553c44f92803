/*
 * Makes the windows about cats and helpers known to the window manager and opens them when
 * something calls for it. BindUnitScreens fills the doors through which other code reaches these
 * windows, and listens for each board scene that is built, so that taps and helper levels on that
 * board can open windows too.
 */
#include "screens/BindUnits.h"

#include "agents/WorldAgents.h"
#include "board/view/BoardView.h"
#include "data/formats/StuffKinds.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "level/view/BoardScene.h"
#include "screens/cats/CatHouseWindow.h"
#include "screens/cats/CatWindow.h"
#include "screens/helpers/AutomergerCard.h"
#include "screens/helpers/AutomergerItemCard.h"
#include "screens/helpers/AutomergerPopups.h"
#include "screens/helpers/AutomergerWindow.h"
#include "ui/Doors.h"
#include "ui/stuff/StuffInfo.h"
#include "ui/windows/BoosterWindow.h"

namespace Purrfold {

namespace {

// What happens among the cats reaches the interface.
void Follow(BoardView& board) {
    // Both connections belong to the board's life and end with it, so each new board has to be
    // followed anew.
    board.Life() += board.itemTapped.Connect([](ItemId item, TapResult result) {
        if (result == TapResult::OpenCatHouse) Service<IWindowManager>().Show<CatHouseWindow>({item});
    });
    // The agents must be there when the scene is built; otherwise this board gets no upgrade
    // window.
    WorldAgents* agents = WorldAgents::Find();
    if (!agents) return;
    board.Life() +=
        agents->automergers.LevelReached.Connect([](const std::shared_ptr<AutomergerState>& automerger) {
            Service<IWindowManager>().Show<AutomergerUpgradeWindow>({automerger});
        });
}

// Kept in the context, because a connection held in a local would end when BindUnitScreens
// returns.
struct UnitScreens {
    Connection boards;
};

} // namespace

void RegisterUnitWindows(WindowManager& windows) {
    windows.Register<CatWindow>("Windows/Cat");
    windows.Register<CatHouseWindow>("Windows/CatHouse");
    RegisterBoosterWindow(windows);
    windows.Register<AutomergerWindow>("Helpers/Window");
    windows.Register<AutomergerHelpWindow>("Helpers/Help");
    windows.Register<AutomergerInfoWindow>("Helpers/Info");
    windows.Register<AutomergerUpgradeWindow>("Helpers/Upgrade");
    windows.Register<AutomergerUpgradeAnimWindow>("Helpers/UpgradeAnim");
}

void BindUnitScreens(GameContext& context) {
    auto& components = context.Get<ComponentRegistry>();
    components.Add<AutomergerCard>("AutomergerCard");
    components.Add<AutomergerItemCard>("AutomergerItemCard");

    auto& doors = context.Get<Doors>();
    // Without a state the window shows the kind of cat, with full stamina and no way to the
    // collection.
    doors.cat = [](const CatData& cat) { Service<IWindowManager>().Show<CatWindow>({nullptr, &cat}); };
    doors.seasonStuff = [](const StuffPointer& stuff, const PrintStuffOptions&) {
        if (stuff->Type == StuffBooster::TYPE)
            ShowBooster(stuff);
        else
            StuffInfo::Show(stuff);
    };
    doors.automergers = [] {
        auto& manager = Service<IWindowManager>();
        // Does nothing where there is no automerger manager, nor when the window is already open,
        // so a second one is never stacked on the first.
        if (AutomergerManager::Find() && !manager.GetWindow(AutomergerWindow::Id))
            manager.Show<AutomergerWindow>();
    };
    context.Get<UnitScreens>().boards =
        context.Get<BoardSceneBuilt>().Connect([](Scene&, BoardView& board) { Follow(board); });
}

} // namespace Purrfold
