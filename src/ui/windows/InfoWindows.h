// Windows that only tell something, each with one button. Opened by identifier:
//
//     ShowInfo("CannotPurchaseInfoWindow");
#pragma once

#include <string_view>

namespace Purrfold {

class MessageWindow;
class WindowManager;

// None, with a log line, for an identifier that isn't one of them.
MessageWindow* ShowInfo(std::string_view windowId);

void RegisterInfoWindows(WindowManager& windows);

} // namespace Purrfold
