// All that is seen of the quests. The composition root binds it once.
#pragma once

namespace Purrfold {

class GameContext;
class Scene;
class WindowManager;

void RegisterQuestWindows(WindowManager& windows);
void BindQuestScreens(GameContext& context);
// The hands that show what to do; every place has them.
void ShowHints(Scene& scene);

} // namespace Purrfold
