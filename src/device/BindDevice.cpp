/*
 * Connects the windows, sounds, consent, support and rating of this floor to the rest of the game
 * through the context. Lower floors reach them by interfaces, function pointers and signals set
 * here, such as the doors to the settings and the bug report. Windows are registered by type
 * together with the path of their layout.
 */
#include "device/BindDevice.h"

#include "device/audio/SoundManager.h"
#include "device/consent/GDPRService.h"
#include "device/rating/RateUs.h"
#include "device/settings/PromoView.h"
#include "device/settings/PurchasesSettingWindow.h"
#include "device/settings/SettingsWindow.h"
#include "device/support/BugReportWindow.h"
#include "device/support/SupportDesk.h"
#include "device/update/AppVersionUpdateWindow.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameWindows.h"
#include "ui/Doors.h"

namespace Purrfold {

namespace {

void RegisterDeviceWindows(WindowManager& windows) {
    RegisterRateUs(windows);
    windows.Register<AppVersionUpdateWindow>("Windows/AppVersionUpdate");
    windows.Register<GDPRWindow>("Windows/Consent");
    windows.Register<SettingsWindow>("Windows/Settings");
    windows.Register<BugReportWindow>("Windows/BugReport");
    windows.Register<PurchasesSettingWindow>("Windows/PurchasesSetting");
    windows.Register<PurchasesChangeSettingWindow>("Windows/PurchasesChangeSetting");
}

} // namespace

void BindDevice(GameContext& context) {
    AddSettingsComponents(context);
    // Register belongs to the concrete manager, so IWindowManager has to be bound to a
    // WindowManager by now; with another class this cast throws std::bad_cast.
    RegisterDeviceWindows(dynamic_cast<WindowManager&>(context.Get<IWindowManager>()));
    context.Lend<GameSounds>(&context.Get<SoundManager>());
    // Its constructor subscribes to sceneLoaded, so it has to exist before the first scene that
    // should bring music.
    context.Get<MusicManager>();
    context.Bind<IGDPRService>(std::make_unique<GDPRService>());
    context.Get<Doors>().settings = &OpenSettings;
    context.Get<LocalSupport>();
    context.Get<GameWindows>().OfferRating.Connect(&ShowRateUsWindow).Release();
    context.Get<Doors>().bugReport = [](const std::string& message) {
        // A caller without a message gets the purchase topic; one with a text to report gets the
        // bug topic.
        const auto topic = message.empty() ? SupportTopic::Purchase : SupportTopic::Bug;
        Service<IWindowManager>().Show<BugReportWindow>({.topic = topic, .message = message});
    };
}

} // namespace Purrfold
