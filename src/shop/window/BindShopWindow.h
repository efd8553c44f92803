// What the composition root calls for the shop's window.
#pragma once

namespace Purrfold {

class GameContext;

void BindShopWindow(GameContext& context);

} // namespace Purrfold
