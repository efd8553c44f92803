// Loads the player and brings him to where he was.
#pragma once

#include "engine/time/Task.h"

#include <string>

namespace Purrfold {

// To one board instead, when it is named.
Task<> StartGame(std::string board = {});

} // namespace Purrfold
