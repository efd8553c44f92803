// Loads the player and opens a board for him.
#pragma once

#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

Task<> PlayBoard(std::string levelName);

} // namespace Purrfold
