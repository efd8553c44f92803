// Runs the game in its window, frame after frame, until it is closed.
#pragma once

#include "engine/base/Math.h"

#include <optional>
#include <string>

namespace Purrfold {

// What can be asked for on the command line.
struct GameOptions {
    std::optional<Vec2> windowSize;
    // Saves a picture of the game after some seconds of play, and ends. The window stays hidden.
    std::optional<std::string> picture;
    double pictureAfter = 3;
};

// Whoever wants the program to end says so here; everything is saved as when the window is closed.
struct ProgramEnd {
    bool isWanted = false;
    bool isBetweenFrames = false; // what could be saved now is whole
};

// False when the picture that was asked for can't be written.
bool RunGameLoop(const GameOptions& options);

} // namespace Purrfold
