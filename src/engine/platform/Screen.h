// How large the frame is that the game draws into.
#pragma once

#include "engine/base/Math.h"
#include "engine/base/Signal.h"

namespace Purrfold {

struct Screen {
    Vec2 size{1280, 720}; // points
    float pixelsPerPoint = 1;
    int framesPerSecond = 60; // at most
    Signal<> changed;

    float Aspect() const { return size.y > 0 ? size.x / size.y : 1; }
    void Set(Vec2 newSize, float newPixelsPerPoint) {
        if (newSize == size && newPixelsPerPoint == pixelsPerPoint) return;
        size = newSize;
        pixelsPerPoint = newPixelsPerPoint;
        changed();
    }
};

} // namespace Purrfold
