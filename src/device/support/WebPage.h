// Pages of the web open in the player's browser. Where there is none he is told the address.
#pragma once

#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

void ShowWebPage(const std::string& address);
// Whether a browser has it. Waits for a moment, so the one who asks should be there to hear it.
Task<bool> OpenWebPage(std::string address);

} // namespace Purrfold
