// Groups the clouded cells of a board into the regions that open as a whole.
#pragma once

#include "state/board/LevelJState.h"

namespace Purrfold {

// Fills the regions and the matrix that tells each cell's region. Cells belong together when they touch and
// are under the same kind of cloud: equal in power, purchase and key group.
void FormCloudRegions(LevelJState& state);

// The middle of a region that its sign can stand on: a cell, or where cells of it meet. In cells of its box.
struct SignPlace {
    float X = 0, Y = 0;
};
SignPlace FindSignPlace(const Matrix<std::uint8_t>& region);

} // namespace Purrfold
