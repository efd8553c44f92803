// What a booster of the season does for the player.
#pragma once

#include "data/formats/StuffBase.h"

namespace Purrfold {

class MessageWindow;
class WindowManager;

constexpr const char* boosterWindow = "BoosterWindow";

MessageWindow* ShowBooster(const StuffPointer& booster); // none, with a log line, for an unknown one
void RegisterBoosterWindow(WindowManager& windows);

} // namespace Purrfold
