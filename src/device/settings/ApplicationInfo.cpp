#include "device/settings/ApplicationInfo.h"

#include "engine/device/Device.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

namespace {
constexpr double longPress = 5; // seconds
}

void ShowApplicationInfo(Object& page) {
    Service<Templates>().Instantiate("Windows/About", &page).Add<ApplicationInfo>();
}

void ApplicationInfo::OnStarted() {
    const DeviceInfo& info = Service<Device>().Info();
    SetText("Text", "Ver. " + info.appVersion + "\n\nUser id\n" + info.userId);
}

void ApplicationInfo::OnPointerDown(const Touch&) {
    _pointerDownTime = Service<Clocks>().Game().value;
}

void ApplicationInfo::OnUpdate() {
    if (_pointerDownTime >= 0 && Service<Clocks>().Game().value - _pointerDownTime >= longPress)
        CopyPushToken();
}

void ApplicationInfo::OnPointerUp(const Touch&) {
    if (_pointerDownTime < 0) return;
    _pointerDownTime = -1;
    auto& device = Service<Device>();
    device.SetClipboard("Version: [" + device.Info().appVersion + "] User id: [" + device.Info().userId +
                        "]");
    LogInfo("Copied!");
}

void ApplicationInfo::CopyPushToken() {
    _pointerDownTime = -1;
    const std::string text = "Messages to this device are not installed.";
    Service<Device>().SetClipboard(text);
    LogInfo("Push token copied: " + text);
}

} // namespace Purrfold
