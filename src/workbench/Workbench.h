// The developers' tools; the README tells what they do.
#pragma once

namespace Purrfold {

class GameContext;

// After the services of the game.
void BindWorkbench(GameContext& context);

} // namespace Purrfold
