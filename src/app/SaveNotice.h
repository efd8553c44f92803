// Tells the player on the screen when the game can't be saved.
#pragma once

namespace Purrfold {

void WatchSaves();

} // namespace Purrfold
