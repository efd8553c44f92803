// What the program was started with.
#pragma once

#include "app/GameLoop.h"
#include "engine/base/Result.h"
#include "engine/time/Task.h"

#include <string>
#include <vector>

namespace Purrfold {

// Holds the help text and the options that the command line is read into, for the caller to act on
// or to open with Begin.
inline constexpr const char* CommandLineHelp =
    "purrfold                    play\n"
    "  --board NAME              go to this place first: level_1, Camp, Nursery, Map ...\n"
    "  --workshop                open the developers' meadow instead\n"
    "  --editor                  look at the boards of all levels\n"
    "  --fps                     show the version and the frame rate\n"
    "  --size WIDTHxHEIGHT       of the window\n"
    "  --picture FILE.png        save a picture of the game and end, without a window\n"
    "  --after SECONDS           when to take it\n"
    "  --servers FOLDER          be the game's servers on this machine, and keep what they know there\n"
    "  --notices                 tell the desktop what is ready by now, and end\n"
    "  --check-data              check all tables, name every fault, and end\n";

// Begin looks at the board, the workshop, the editor and the frame rate; the other members are for
// the caller. With nothing asked for, the defaults start the game.
struct Command {
    GameOptions game;
    std::string board;   // none: where the player was
    std::string servers; // a folder
    bool isWorkshop = false;
    bool isEditor = false;
    bool showFps = false;
    bool checkData = false;
    bool showNotices = false;
    bool showHelp = false;

    Task<> Begin() const; // opens what was asked for
};

// The arguments come without the program's own name, which would be refused as an unknown word.
Result<Command> ParseCommandLine(const std::vector<std::string>& arguments);

} // namespace Purrfold
