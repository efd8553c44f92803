// All screens that belong to what stands on a board.
#pragma once

namespace Purrfold {

class GameContext;

void BindItemScreens(GameContext& context);
// Over the board on screen. Comes by itself with every board that opens after the binding.
void ShowBoardScreens();

} // namespace Purrfold
