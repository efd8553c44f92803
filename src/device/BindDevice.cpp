#include "device/BindDevice.h"

#include "device/audio/SoundManager.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

void AddDeviceComponents(ComponentRegistry&) {}

void RegisterDeviceWindows(WindowManager&) {}

void BindDevice(GameContext& context) {
    context.Lend<GameSounds>(&context.Get<SoundManager>());
    context.Get<MusicManager>();
}

} // namespace Purrfold
