#pragma once

namespace Purrfold {

class GameContext;
void BindCloud(GameContext& context);

} // namespace Purrfold
