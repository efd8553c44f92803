// What the composition root calls for this floor.
#pragma once

namespace Purrfold {

class GameContext;

void BindShop(GameContext& context);
// Once the player is loaded: opens the store, and again when the player comes back to the game while it could
// not be reached.
void StartShop();

} // namespace Purrfold
