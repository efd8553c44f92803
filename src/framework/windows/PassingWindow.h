// Worn by a window that only passes above the board while the player goes on: his time runs on, too.
#pragma once

#include "framework/windows/Window.h"

namespace Purrfold {

struct PassingWindow {
    virtual ~PassingWindow() = default;
};

inline bool CoversBoard(const Window* window) {
    return !dynamic_cast<const PassingWindow*>(window);
}

} // namespace Purrfold
