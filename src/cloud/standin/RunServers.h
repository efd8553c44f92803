#pragma once

#include <filesystem>

namespace Purrfold {

// Serves the stand-in on this machine until somebody ends it, and says how games come to it. What it knows
// lies in the folder. Gives the program's exit code.
int RunServers(const std::filesystem::path& folder);

} // namespace Purrfold
