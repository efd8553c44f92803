// Saves of earlier versions, "player.dat" and "level_<name>.dat". They are looked at only where there is no
// newer file, and stay where they are.
//
// Each holds one graph of objects as JSON: an object that is pointed at from several places has a number in
// "$id", and the other places say {"$ref": number}.
#pragma once

#include <memory>
#include <string>

namespace Purrfold {

class LevelJState;
class PlayerJState;

// Nothing when there is none, or none that makes sense: that is logged.
std::unique_ptr<PlayerJState> ImportOlderPlayer();
// What lies on the board gets identifiers from the player, who has to be loaded.
std::unique_ptr<LevelJState> ImportOlderBoard(const std::string& name);

} // namespace Purrfold
