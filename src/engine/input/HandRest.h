// How long the player has touched nothing. What comes by itself, a window or a flight of the camera, waits
// for a rest: who moves one thing after another would drop the next one into it.
#pragma once

#include "engine/base/Connection.h"
#include "engine/input/Pointers.h"
#include "engine/scene/Stage.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

class HandRest {
public:
    HandRest()
        : _frames(Service<Stage>().everyFrame.Connect([this] { Look(); })) {
        Look();
    }
    RealSeconds Lasts() {
        Look(); // what a tap brings at once comes before the frame's end
        return Now() - _last;
    }

private:
    void Look() {
        if (!Service<Pointers>().Touches().empty()) _last = Now();
    }
    static RealSeconds Now() { return Service<Clocks>().Real(); }
    RealSeconds _last{-1000};
    Connection _frames;
};

} // namespace Purrfold
