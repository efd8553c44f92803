#include "app/StartUp.h"

#include "app/LoadingScenery.h"
#include "app/content/ContentLoader.h"
#include "cloud/login/SocialLogin.h"
#include "cloud/models/DataKeeper.h"
#include "cloud/reports/AttributionTracker.h"
#include "cloud/reports/EventCollector.h"
#include "cloud/reports/ProductAnalytics.h"
#include "data/catalogue/GameConfig.h"
#include "data/check/CheckData.h"
#include "data/settings/AllSettings.h"
#include "data/settings/Settings.h"
#include "data/tables/CatalogueLoader.h"
#include "device/consent/GDPRService.h"
#include "device/notifications/NotificationsService.h"
#include "engine/draw/Pages.h"
#include "engine/draw/Sprites.h"
#include "engine/files/Resources.h"
#include "engine/platform/Screen.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "online/IOnlineService.h"
#include "state/outside/Ads.h"
#include "state/settings/SettingsPreset.h"
#include "ui/windows/StartFailedWindow.h"

namespace Purrfold {

StartUp::StartUp(std::function<Task<>()> begin)
    : _begin(std::move(begin)) {}

namespace {
void ApplyGameConfig() {
    const GameConfig& config = GameConfig::Instance();
    if (!config.EnableEngineLog) Service<LogHub>().SetConsole(false);
    Service<AppInfoSettings>() = {config.DisplayAppVersion, config.DisplayFps};
    if (config.FPS > 0) Service<Screen>().framesPerSecond = config.FPS;
}
} // namespace

void StartUp::Run() {
    // Before the first window: it speaks the player's language.
    SettingsPreset::GameSettings().Initialize();
    Service<IScreenLockerManager>().Lock(LockerType::GameLoader);
    DecorateLoading();
    TryServices();
}

void StartUp::TryServices() {
    // First of all: half a table reads well and stays, and what it lacks would vanish from the save.
    if (const auto cut = FindCutTables(Service<Resources>()); !cut.empty()) return Fail(cut.front());
    Service<TablesTriedAgain>()();
    if (_queue && Service<Pages>().FindFault()) Service<Sprites>().Load(); // they may have been mended
    _handlers.Clear();
    _queue = std::make_unique<GameTaskQueue>();
    const auto settings = std::make_shared<GameTaskConcurent>();
    // Those that an earlier try made ready have done their work.
    const auto add = [](auto& group, IGameService& service) {
        if (!service.IsReady()) group.Add(std::make_shared<GameTaskInitService>(service));
    };
    for (ISettings* provider : AllSettings(GameContext::Current()))
        add(*settings, *provider);
    _queue->Add(settings);
    // Whatever learns anything about the player comes after his consent.
    add(*_queue, Service<IGDPRService>());
    // None of these waits for a server but the second, and that one not for long.
    add(*_queue, Service<EventCollector>());
    add(*_queue, Service<IOnlineService>());
    add(*_queue, Service<SocialLogin>());
    add(*_queue, Service<ContentLoader>());
    add(*_queue, Service<DataKeeper>());
    add(*_queue, Service<AttributionTracker>());
    add(*_queue, Service<ProductAnalytics>());
    add(*_queue, Service<IADManager>());
    add(*_queue, Service<NotificationsService>());
    _handlers += _queue->FailedStream().Subscribe([this](const std::string& reason) { Fail(reason); });
    _handlers += _queue->CompletedChangesStream().Subscribe([this](bool) { _life += Spawn(Begin()); });
    _queue->Start();
}

Task<> StartUp::Begin() {
    try {
        DecorateLoading();    // consent, download and another try bring another cover
        co_await NextFrame(); // its scene fades in when it was seen before the save is read
        while (Service<Pages>().IsReadingAhead())
            co_await NextFrame();
        if (const auto fault = Service<Pages>().FindFault()) throw std::runtime_error(*fault);
        ApplyGameConfig();
        co_await _begin();
    } catch (const std::exception& error) {
        Fail(error.what());
    }
}

void StartUp::Fail(const std::string& reason) {
    LogError("[StartUp] " + reason);
    _life += Spawn(AskForAnotherTry(reason));
}

Task<> StartUp::AskForAnotherTry(std::string reason) {
    // Never from inside the queue that has just failed.
    co_await NextFrame();
    auto& lockers = Service<IScreenLockerManager>();
    lockers.Unlock(LockerType::GameLoader);
    auto* window = Service<IWindowManager>().Show<StartFailedWindow>({std::move(reason)});
    if (!window) co_return;
    co_await window->Closed();
    lockers.Lock(LockerType::GameLoader);
    TryServices();
}

} // namespace Purrfold
