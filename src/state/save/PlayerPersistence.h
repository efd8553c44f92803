// Owns the player's state for the whole run, and its file "player.json".
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"

#include <memory>
#include <string>

namespace Purrfold {

class PlayerJState;

class PlayerPersistence {
public:
    static constexpr const char* FileName = "player.json";

    PlayerPersistence();
    ~PlayerPersistence();
    static PlayerPersistence& Instance();

    bool IsLoaded() const { return _state != nullptr; }
    PlayerJState& State() const; // throws before the first load
    PlayerJState* Find() const { return _state.get(); }
    // Tests and tools put a state in place without a file.
    void SetState(std::unique_ptr<PlayerJState> state);
    Signal<> stateReplaced; // the old one ends with this call

    // The last good save, or a new player. Never fails, and writes nothing.
    Task<PlayerJState*> LoadAsync();
    Task<bool> SaveAsync();  // with all boards that changed
    Task<bool> ResetAsync(); // a new player, with the first level to play

    std::string Stamp(); // the state as a save's text, with the moment of saving

private:
    std::unique_ptr<PlayerJState> _state;
};

// Shorthand for the state of the current game's player.
PlayerJState& Player();

} // namespace Purrfold
