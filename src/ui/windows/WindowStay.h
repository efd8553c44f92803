// How long the player has looked at a window, for its report: whole seconds of the device's clock. Coming
// back to the game begins anew.
#pragma once

#include "engine/base/GameContext.h"
#include "engine/time/Clocks.h"

#include <algorithm>

namespace Purrfold {

class WindowStay {
public:
    void Begin() { _start = Now(); }
    int Seconds() const { return int(std::max<std::int64_t>(0, Now() - _start)); }

private:
    static std::int64_t Now() { return Service<Clocks>().Wall().UnixSeconds(); }
    std::int64_t _start = Now();
};

} // namespace Purrfold
