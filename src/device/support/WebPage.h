// Pages of the web open in the player's browser. Where there is none he is told the address.
#pragma once

#include <string>

namespace Purrfold {

void ShowWebPage(const std::string& address);

} // namespace Purrfold
