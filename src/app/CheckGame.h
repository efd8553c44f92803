// `purrfold --check-data`: reads everything that the game reads, and names each fault.
#pragma once

#include <string>
#include <vector>

namespace Purrfold {

// Layouts, skeletons, effects, fonts and the atlas.
std::vector<std::string> CheckLooks();

// Tells the faults, or that there are none, and gives the program's exit code.
int RunDataCheck();

} // namespace Purrfold
