// The season's windows, doors and its place beside the board. The composition root binds them once.
#pragma once

namespace Purrfold {

class GameContext;
class WindowManager;

void RegisterSeasonWindows(WindowManager& windows);
void BindSeason(GameContext& context);

} // namespace Purrfold
