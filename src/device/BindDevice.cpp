#include "device/BindDevice.h"

#include "device/audio/SoundManager.h"
#include "device/consent/GDPRService.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

void AddDeviceComponents(ComponentRegistry&) {}

void RegisterDeviceWindows(WindowManager& windows) {
    windows.Register<GDPRWindow>("Windows/Consent");
}

void BindDevice(GameContext& context) {
    context.Lend<GameSounds>(&context.Get<SoundManager>());
    context.Get<MusicManager>();
    context.Bind<IGDPRService>(std::make_unique<GDPRService>());
}

} // namespace Purrfold
