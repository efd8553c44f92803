#include "ui/windows/GeneralWindows.h"

#include "framework/windows/WindowManager.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"
#include "ui/windows/StartFailedWindow.h"

namespace Purrfold {

void RegisterGeneralWindows(WindowManager& windows) {
    windows.Register<MessageWindow>("Windows/Message");
    for (const char* id : {"NoMoneyWindow", "OrbsInfoWindow"})
        windows.Register<MessageWindow>("Windows/Message", id);
    RegisterInfoWindows(windows);
    windows.Register<StartFailedWindow>("Windows/StartFailed");
}

} // namespace Purrfold
