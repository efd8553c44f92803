// One cell of a grid table: "grass-ad3-yarn_1-5", which is its terrain, its flags, an item and the item's
// amount.
//
// Flags: a alive, d3 dead with 3 points to heal, s super dead, b blocked, c12 under a cloud of power 12, g3
// under one that preset 3 opens, l1 under one that key group 1 opens, k1 waits for the item as the key of
// group 1.
#pragma once

#include "engine/base/Result.h"
#include "state/board/FieldState.h"

#include <optional>

namespace Purrfold {

struct GridCell {
    std::string Terrain;
    FieldSetup Setup;
    std::string Item; // empty: none
    int Amount = 0;
    std::string KeyItem; // empty: the cell waits for nothing
    int KeyGroup = 0;
};

// Nothing where the table has no cell. Fails for a number that is none.
Result<std::optional<GridCell>> ParseGridCell(std::string_view text);

} // namespace Purrfold
