// What the player has, along the upper edge of a board.
#pragma once

namespace Purrfold {

void OpenHud();
// Of what stands there, in canvas units: on a festival's island its points, too.
float HeightOfCounters();

} // namespace Purrfold
