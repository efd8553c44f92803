// The date that a developer plays on. All clocks that tell dates follow it, also after a restart.
#pragma once

#include "engine/base/Connection.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

class PresentDay {
public:
    PresentDay(); // as it was chosen last
    void Set(WallTime present);
    void SetToday();

    // The game is saved, and begins again on that date. False: not now, another move is under way.
    static bool PlayOn(WallTime present);
    static bool PlayToday();

private:
    void Follow();
    Connection _frames, _ping;
};

} // namespace Purrfold
