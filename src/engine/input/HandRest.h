// How long the player has touched nothing. What comes by itself, a window or a flight of the camera, waits
// for a rest: who moves one thing after another would drop the next one into it.
#pragma once

#include "engine/base/Connection.h"
#include "engine/input/Pointers.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

class HandRest {
public:
    HandRest()
        : _pressed(Service<Pointers>().pressed.Connect([this](const Touch&) { _last = Now(); })) {}

    RealSeconds Lasts() {
        if (!Service<Pointers>().Touches().empty()) _last = Now();
        return Now() - _last;
    }

private:
    static RealSeconds Now() { return Service<Clocks>().Real(); }
    RealSeconds _last{-1000};
    Connection _pressed;
};

} // namespace Purrfold
