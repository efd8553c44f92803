// Cats that merge run to one spot; there they turn into something better.
#pragma once

#include <cstdint>
#include <vector>

namespace Purrfold {

class BoardView;
class Cat;

// After the player has put the cat down. Does nothing when too few of its kind stand near.
void GatherAndMerge(BoardView& board, const Cat& putDown);

} // namespace Purrfold
