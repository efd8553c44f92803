/*
 * Puts the game together at its start: `BindServices` registers components, signals and windows,
 * binds the services to the context and lets the parts of the game bind themselves. The order
 * matters, since some steps use what earlier ones have bound. `Wires` then joins services through
 * their signals, so that neither side needs to include the other.
 */
#include "app/Bindings.h"

#include "agents/WorldAgents.h"
#include "agents/view/UnitsView.h"
#include "app/Navigator.h"
#include "app/ProgressManager.h"
#include "app/RunReports.h"
#include "app/SaveNotice.h"
#include "board/rewards/WorldRewards.h"
#include "cloud/BindCloud.h"
#include "data/settings/AllSettings.h"
#include "data/texts/Components.h"
#include "device/BindDevice.h"
#include "device/update/AppVersionUpdateWindow.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Interface.h"
#include "framework/Components.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/observe/Subscriptions.h"
#include "framework/scene/PerformanceManager.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "liveops/events/BindFestivals.h"
#include "liveops/events/EventShopWindow.h"
#include "liveops/season/BindSeason.h"
#include "online/OnlineService.h"
#include "quests/WorldQuests.h"
#include "screens/BindUnits.h"
#include "screens/collection/BindCollection.h"
#include "screens/items/ItemScreens.h"
#include "screens/level/BindLevelScreens.h"
#include "screens/map/WorldMap.h"
#include "screens/quests/QuestScreens.h"
#include "shop/BindShop.h"
#include "state/Clock.h"
#include "state/outside/AudioMixer.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/player/SavedPlayerFigures.h"
#include "state/save/PlayerPersistence.h"
#include "ui/BindUi.h"
#include "ui/purchases/PurchaseButton.h"
#include "ui/windows/GeneralWindows.h"

namespace Purrfold {

namespace {

// Lets the saved state set volumes through the `AudioMixer` interface without knowing the sound
// engine; the parameter name and the decibels are passed on as they are.
struct SoundVolumes final : AudioMixer {
    void SetVolume(std::string_view parameter, float decibels) override {
        Service<Sounds>().Volumes().SetParameter(parameter, decibels);
    }
};

// Connections between services that don't know each other.
struct Wires {
    // Holds the connections made below, so they last as long as the `Wires` object itself.
    Lifetime life;

    Wires() {
        life +=
            Service<Interface>().sound.Connect([](const std::string& name) { Service<Sounds>().Play(name); });
        // Views of the old scene must not hear of the new one's states.
        life += Service<Stage>().sceneLeft.Connect([] { Service<Subscriptions>().Reset(); });
        // Days of a bought subscription count by visits, and end while the game runs, too.
        life += Service<GameScene>().arrived.Connect([] {
            // Runs on each arrival in a scene, so a subscription is looked at again without a
            // restart of the game.
            Player().CheckSubscriptions();
            Player().BoosterStates.Calc(); // the clock may have been put right
        });
        life += Service<GameScene>().arrived.Connect([] { Player().OfferWishes(); });
    }
};

} // namespace

void BindServices(GameContext& context) {
    // Components are registered by name first, before anything can build a scene or a template
    // from them.
    AddFrameworkComponents(context.Get<ComponentRegistry>());
    AddTextComponents(context.Get<ComponentRegistry>());
    AddMapComponents(context.Get<ComponentRegistry>());
    DeclareSignals(context.Get<SignalBus>());
    context.Bind<IPerformanceManager>(std::make_unique<PerformanceManager>());
    // The manager is filled while it is still owned here. Binding it moves it into the context and
    // leaves `windows` null, so further registrations belong above that line.
    auto windows = std::make_unique<WindowManager>();
    RegisterGeneralWindows(*windows);
    RegisterLevelWindows(*windows);
    RegisterQuestWindows(*windows);
    RegisterCollectionWindows(*windows);
    RegisterUnitWindows(*windows);
    RegisterSeasonWindows(*windows);
    context.Bind<IWindowManager>(std::move(windows));
    context.Bind<IScreenLockerManager>(std::make_unique<ScreenLockerManager>());
    BindSettings(context);
    context.Bind<IOnlineService>(std::make_unique<OnlineService>());
    context.Bind<ServerClock>(std::make_unique<SyncedClock>());
    context.Bind<AudioMixer>(std::make_unique<SoundVolumes>());
    BindSavedState(context);
    BindWorld(context);
    BindAgents(context);
    // Must follow `BindAgents`: the view only shows agents that are bound already.
    BindAgentsView(context);
    BindQuests(context);
    BindUi(context);
    BindDevice(context);
    BindCloud(context);
    BindShop(context);
    BindItemScreens(context);
    BindUnitScreens(context);
    BindCollection(context.Get<ComponentRegistry>());
    BindLevelScreens(context);
    context.Bind<IProgressManager>(std::make_unique<ProgressManager>());
    // `Navigator` is reached as `GameScene` from here on, also by the connections of `Wires`.
    context.Bind<GameScene>(std::make_unique<Navigator>());
    BindCloudSaves(context);
    BindQuestScreens(context);
    // Asking for `Wires` is what creates it. Its constructor connects to the interface, the stage
    // and the `GameScene`, so it must stand below the lines that bind these.
    context.Get<Wires>();
    WatchSaves();
    WatchForUpdates();
    WatchRun();
    BindFestivals(context);
    BindSeason(context);
    BindEventShop(context);
}

} // namespace Purrfold
