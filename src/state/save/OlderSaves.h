// Saves of earlier versions, "player.dat" and "level_<name>.dat". They are looked at only where there is no
// newer file, and stay where they are.
#pragma once

#include "engine/base/Result.h"
#include "engine/files/JsonValue.h"

#include <memory>
#include <string>

namespace Purrfold {

class LevelJState;
class PlayerJState;

// Gets a graph of objects out of such a file: each object once, with its members by name. One that is pointed
// at from several places has a number in "$id", and the other places say {"$ref": number}. This reader knows
// files that are written so, as JSON; another one may be bound for another form.
class OlderSaveReader {
public:
    virtual ~OlderSaveReader() = default;
    virtual Result<JsonValue> Read(const std::string& bytes) const { return JsonValue::Parse(bytes); }
};

// Nothing when there is none, or none that makes sense: that is logged and reported.
std::unique_ptr<PlayerJState> ImportOlderPlayer();
// What lies on the board gets identifiers from the player, who has to be loaded.
std::unique_ptr<LevelJState> ImportOlderBoard(const std::string& name);

} // namespace Purrfold
