// The services of the player's desktop session: notifications, and timers that run when the game doesn't.
// Where there is no such session each call fails with a reason.
#pragma once

#include "engine/base/Result.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

namespace Purrfold::Desktop {

struct Notice {
    std::string title, text;
    std::filesystem::path icon;
};
// Gives its number.
Result<std::uint32_t> Show(const Notice& notice);
void Hide(std::uint32_t notice);

// Runs a command of this program at each of the moments, also after a restart of the machine. One timer of a
// name at a time.
struct Timer {
    std::string name; // of the unit: "purrfold-notices"
    std::string description;
    std::string argument;                  // for this program
    std::vector<std::int64_t> unixSeconds; // when
    std::vector<std::pair<std::string, std::string>> environment;
};
Result<Done> Start(const Timer& timer);
void Stop(const std::string& timerName);

} // namespace Purrfold::Desktop
