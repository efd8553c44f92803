#include "device/BindDevice.h"

#include "device/audio/SoundManager.h"
#include "device/consent/GDPRService.h"
#include "device/settings/PromoView.h"
#include "device/settings/PurchasesSettingWindow.h"
#include "device/settings/SettingsWindow.h"
#include "framework/windows/WindowManager.h"
#include "ui/Doors.h"

namespace Purrfold {

namespace {

void RegisterDeviceWindows(WindowManager& windows) {
    windows.Register<GDPRWindow>("Windows/Consent");
    windows.Register<SettingsWindow>("Windows/Settings");
    windows.Register<PurchasesSettingWindow>("Windows/PurchasesSetting");
    windows.Register<PurchasesChangeSettingWindow>("Windows/PurchasesChangeSetting");
}

} // namespace

void BindDevice(GameContext& context) {
    AddSettingsComponents(context);
    RegisterDeviceWindows(dynamic_cast<WindowManager&>(context.Get<IWindowManager>()));
    context.Lend<GameSounds>(&context.Get<SoundManager>());
    context.Get<MusicManager>();
    context.Bind<IGDPRService>(std::make_unique<GDPRService>());
    context.Get<Doors>().settings = &OpenSettings;
}

} // namespace Purrfold
