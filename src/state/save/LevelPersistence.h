// Owns the state of one board and its file "level_<name>.json". A board has one live state: whoever asks for
// the same name while somebody still holds it gets the same object.
#pragma once

#include "engine/time/Task.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class LevelJState;
struct LevelProgressState;

class LevelPersistence : public std::enable_shared_from_this<LevelPersistence> {
public:
    // Loaded: the last good save, or a new board. The name must be that of a level in the catalogue.
    static Task<std::shared_ptr<LevelPersistence>> GetInstanceAsync(std::string name);
    // The live one of that name, if anybody holds it.
    static std::shared_ptr<LevelPersistence> Find(const std::string& name);
    static void LoadAllAgain(); // the live ones: other files lie there now
    static bool IsSaveExists(const std::string& name);
    static Task<bool> TryRemove(std::string name); // with the next save; a live state stays as it is
    static bool IsPaused(const LevelProgressState* progress); // left in the middle of play
    static bool Read(std::string_view json,
                     LevelJState& board); // false, with a word in the log: it lost its items

    explicit LevelPersistence(std::string name);
    ~LevelPersistence();

    const std::string& Name() const { return _name; }
    std::string FileName() const;
    LevelJState& State() const { return *_state; }

    void MarkChanged();     // a board that is not played: the next save writes it, together with the player
    Task<bool> SaveAsync(); // at once, with the player and all that changed

    // These put another state in place. The old one lives on as long as this object, for the scene that still
    // shows it, but is never saved again.
    Task<bool> ResetAsync(); // a new board, and the player's record of it begins anew
    void LoadAgain();        // what was saved last

private:
    std::unique_ptr<LevelJState> LoadSaved() const;
    void Replace(std::unique_ptr<LevelJState> state);

    std::string _name;
    std::unique_ptr<LevelJState> _state;
    std::vector<std::unique_ptr<LevelJState>> _former;
};

} // namespace Purrfold
