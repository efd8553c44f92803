/*
 * Shows the version and the user id, and copies a text to the clipboard that depends on how long
 * the page is held. _pointerDownTime carries the press from the pointer's calls to OnUpdate; below
 * zero no press is being timed.
 */
#include "device/settings/ApplicationInfo.h"

#include "engine/device/Device.h"
#include "engine/platform/AppWindow.h"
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
    const DeviceInfo& device = Service<Device>().Info();
    SetClipboardText("Version: [" + device.appVersion + "] User id: [" + device.userId + "]");
    LogInfo("Copied!");
}

void ApplicationInfo::CopyPushToken() {
    // Ends the press while the finger is still down, so OnUpdate copies once and OnPointerUp
    // leaves the clipboard alone. Held from 12.0, it copies at the first update from 17.0 on, and
    // a release at 18.0 does nothing.
    _pointerDownTime = -1;
    const std::string text = "Messages to this device are not installed.";
    SetClipboardText(text);
    LogInfo("Push token copied: " + text);
}

} // namespace Purrfold
