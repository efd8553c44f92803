// The services of the player's desktop session: notifications, and timers that run when the game doesn't.
// Where there is no such session each call fails with a reason.
#pragma once

#include "engine/base/Result.h"

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace Purrfold::Desktop {

struct Notice {
    std::string title, text;
    std::filesystem::path icon;
};
// Those of one program. Some desktops take them away as soon as it ends.
class Notices {
public:
    Notices();
    ~Notices();

    Result<Done> Show(const Notice& notice);
    void HideAll();
    bool IsEmpty() const; // none is left on the screen
    bool TakeClick();     // whether the player has clicked one since he was last asked

private:
    struct Session;
    std::unique_ptr<Session> _session;
};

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
