// The windows around a level: what the composition root calls for them.
#pragma once

namespace Purrfold {

class GameContext;
class WindowManager;

void RegisterLevelWindows(WindowManager& windows);
void BindLevelScreens(GameContext& context);

} // namespace Purrfold
