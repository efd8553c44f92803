// The screens about cats and helpers, and the way to them.
#pragma once

namespace Purrfold {

class GameContext;
class WindowManager;

void RegisterUnitWindows(WindowManager& windows);
void BindUnitScreens(GameContext& context);

} // namespace Purrfold
