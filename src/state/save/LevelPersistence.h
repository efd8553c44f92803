// Owns the state of one board and its file "level_<name>.json". A board has one live state: whoever asks for
// the same name while somebody still holds it gets the same object.
#pragma once

#include "engine/time/Task.h"
#include "state/save/SaveFile.h"

#include <memory>
#include <string>

namespace Purrfold {

class LevelJState;
struct LevelProgressState;

class LevelPersistence {
public:
    // Loaded. The name must be that of a level in the catalogue.
    static Task<std::shared_ptr<LevelPersistence>> GetInstanceAsync(std::string name);
    // The live one of that name, if anybody holds it.
    static std::shared_ptr<LevelPersistence> Find(const std::string& name);
    static bool IsSaveExists(const std::string& name);
    static Task<bool> TryRemove(std::string name);            // its files; a live state stays as it is
    static bool IsPaused(const LevelProgressState* progress); // left in the middle of play

    explicit LevelPersistence(std::string name);
    ~LevelPersistence();

    const std::string& Name() const { return _name; }
    LevelJState& State() const { return *_state; }

    // The last good save, or a new board. Never fails; the state that was there is replaced.
    Task<LevelJState*> LoadAsync();
    Task<bool> SaveAsync();
    Task<bool> ResetAsync(); // a new board, and the player's record of it begins anew

private:
    std::unique_ptr<LevelJState> LoadSaved() const;

    std::string _name;
    std::unique_ptr<LevelJState> _state;
};

} // namespace Purrfold
