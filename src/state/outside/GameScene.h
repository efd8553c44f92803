// Moves the player between the places of the game: the camp, the nursery, the map, levels and events.
// `Location` tells where he is. The application binds the one that can do it.
//
//     Service<GameScene>().LoadMap();
#pragma once

#include "engine/base/Signal.h"

#include <functional>
#include <string>

namespace Purrfold {

class LevelJState;

class GameScene {
public:
    virtual ~GameScene() = default;

    // Each saves the board that is left, and returns at once: the move belongs to nobody who asks for it.
    // False, with a log line, when another move is under way; then nothing happens. `power` is taken when the
    // new place stands: a move that fails on the way costs nothing.
    virtual bool LoadCamp() { return Refuse("the camp"); } // the last level, until the camp is open
    virtual bool LoadNursery(int /*power*/ = 0) { return Refuse("the nursery"); }
    virtual bool LoadMap() { return Refuse("the map"); }
    virtual bool LoadLevel(const std::string& name, int /*power*/ = 0) { return Refuse(name); }
    // On a new board.
    virtual bool ReplayLevel(const std::string& name, int /*power*/ = 0) { return Refuse(name); }
    virtual bool LoadEvent(const std::string& levelName) { return Refuse(levelName); }
    virtual bool RefreshCurrentScene() { return Refuse("the same place"); } // shows it anew
    virtual bool ResetCamp() { return Refuse("a new game"); }               // all progress is gone
    // The whole game begins again from its saves; `replace` may put others in their place before.
    virtual bool ReloadGame(std::function<void()> /*replace*/) { return Refuse("another start"); }
    virtual bool IsMoving() const { return false; }

    // The board in play is about to be another one, and is another one: on the map it is the camp's. Both
    // come before any object of the new scene.
    Signal<LevelJState&> boardLeft, boardEntered;
    Signal<> arrived; // the new place stands; what covers it begins to go

protected:
    static bool Refuse(const std::string& place) {
        LogWarning("[SceneManager] can't go to " + place + " now");
        return false;
    }
};

} // namespace Purrfold
