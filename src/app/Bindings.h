// The composition root: every service of the game, bound by its interface.
#pragma once

namespace Purrfold {

class GameContext;

void BindServices(GameContext& context);

} // namespace Purrfold
