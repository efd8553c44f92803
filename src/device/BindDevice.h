// What the composition root calls for this floor.
#pragma once

namespace Purrfold {

class GameContext;

void BindDevice(GameContext& context);

} // namespace Purrfold
