// Notes that developers lay over a board: the number of each cell and what lies there, and the aims that no
// player sees. They go with the board.
#pragma once

namespace Purrfold::BoardNotes {

void ToggleCells();
void ToggleAims();

} // namespace Purrfold::BoardNotes
