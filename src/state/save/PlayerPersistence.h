// Owns the player's state for the whole run, and its file "player.json".
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"
#include "state/save/SaveFile.h"

#include <memory>

namespace Purrfold {

class PlayerJState;

class PlayerPersistence {
public:
    PlayerPersistence();
    ~PlayerPersistence();
    static PlayerPersistence& Instance();

    bool IsLoaded() const { return _state != nullptr; }
    PlayerJState& State() const; // throws before the first load
    PlayerJState* Find() const { return _state.get(); }
    // Tests and tools put a state in place without a file.
    void SetState(std::unique_ptr<PlayerJState> state);
    Signal<> stateReplaced; // the old one ends with this call

    // The last good save, or a new player. Never fails.
    Task<PlayerJState*> LoadAsync();
    Task<bool> SaveAsync();
    Task<bool> ResetAsync(); // a new player, with the first level to play

private:
    bool Write();

    std::unique_ptr<PlayerJState> _state;
};

// Shorthand for the state of the current game's player.
PlayerJState& Player();

} // namespace Purrfold
