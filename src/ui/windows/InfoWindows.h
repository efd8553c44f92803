// Windows that only tell something, each with one button. Opened by identifier:
//
//     ShowInfo("CannotPurchaseInfoWindow");
#pragma once

#include <string>
#include <string_view>

namespace Purrfold {

class MessageWindow;
class WindowManager;

// That are still to be won, with the one that opens it.
int IslandsTillCampOpens();

// For the player who looks for what was sent to his camp.
std::string WhereGiftsWait(int count);

// None, with a log line, for an identifier that isn't one of them.
MessageWindow* ShowInfo(std::string_view windowId);

void RegisterInfoWindows(WindowManager& windows);

} // namespace Purrfold
