/*
 * Turns the words of the command line into a Command and opens what it asks for. ParseCommandLine
 * goes through the words once, from left to right, and stops with a Failure at the first one it
 * can't use; a value given twice is the later one. Begin then starts the game, or opens the editor
 * or the workshop, where the editor wins if both are asked for.
 */
#include "app/CommandLine.h"

#include "app/GameStart.h"

#include "app/workshop/Workshop.h"
#include "engine/templates/Templates.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/windows/ScreenLocker.h"
#include "level/editor/LevelEditorBoard.h"

#include <cstdio>

namespace Purrfold {

Result<Command> ParseCommandLine(const std::vector<std::string>& arguments) {
    Command command;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& word = arguments[i];
        if (word == "--workshop")
            command.isWorkshop = true;
        else if (word == "--editor")
            command.isEditor = true;
        else if (word == "--fps")
            command.showFps = true;
        else if (word == "--check-data")
            command.checkData = true;
        else if (word == "--notices")
            command.showNotices = true;
        else if (word == "--help" || word == "-h")
            command.showHelp = true;
        else if (word == "--board" || word == "--servers" || word == "--size" || word == "--picture" ||
                 word == "--after") {
            if (i + 1 == arguments.size()) return Failure{word + " needs a value"};
            const std::string& value = arguments[++i];
            // Used by --size alone: "1280x720" gives 1280 and 720, while "300x200" is refused as
            // smaller than 320 by 240.
            int width = 0, height = 0;
            if (word == "--board")
                command.board = value;
            else if (word == "--servers")
                command.servers = value;
            else if (word == "--picture")
                command.game.picture = value;
            else if (word == "--after")
                command.game.pictureAfter = std::atof(value.c_str());
            else if (std::sscanf(value.c_str(), "%dx%d", &width, &height) == 2 && width >= 320 &&
                     height >= 240)
                command.game.windowSize = Vec2{float(width), float(height)};
            else
                return Failure{"\"" + value + "\" is no window size"};
        } else {
            return Failure{"\"" + word + "\" is not known"};
        }
    }
    return command;
}

Task<> Command::Begin() const {
    if (showFps) Service<AppInfoSettings>() = {true, true};
    Service<Templates>().Instantiate("Overlays/AppInfoDisplay");
    if (!isWorkshop && !isEditor) {
        co_await StartGame(board);
        co_return;
    }
    if (isEditor)
        OpenLevelEditor();
    else
        OpenWorkshop();
    // StartGame is waited for until the player has arrived somewhere; the editor and the workshop
    // are opened without a wait, and the cover of the program's start is taken off here.
    Service<IScreenLockerManager>().Unlock(LockerType::GameLoader);
}

} // namespace Purrfold
