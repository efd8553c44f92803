// Makes a board's cells from its grid table and from what is saved of them.
//
// A cell that play has changed stays as it was; every other one is read from the table again, so that a new
// table shows at once.
#pragma once

#include "state/board/LevelJState.h"

#include <string>
#include <vector>

namespace Purrfold {

struct LoadedGrid {
    std::vector<std::string> Terrains; // by column, then row; empty where there is no ground
    // Saved items whose ground is gone, or whose names no table has: they go into a bubble.
    std::vector<std::shared_ptr<ItemState>> Strays;
    // Ground whose cloud was bought, and that never lived: in older saves it stayed grey.
    std::vector<CellCoords> BoughtGrey;
};

// Puts the cells into the board's state. Throws when the level has no grid table; a bad cell is logged and
// left out.
LoadedGrid LoadGrid(const std::string& levelName, LevelJState& state);

} // namespace Purrfold
