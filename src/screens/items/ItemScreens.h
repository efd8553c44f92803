// All screens that belong to what stands on a board.
#pragma once

namespace Purrfold {

class GameContext;

void BindItemScreens(GameContext& context);

} // namespace Purrfold
