// What the player has, along the upper edge of a board.
#pragma once

namespace Purrfold {

void OpenHud();

} // namespace Purrfold
