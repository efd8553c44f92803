// All that is seen of the quests. The composition root binds it once.
#pragma once

namespace Purrfold {

class ComponentRegistry;
class GameContext;
class Scene;
class WindowManager;

void AddQuestComponents(ComponentRegistry& registry);
void RegisterQuestWindows(WindowManager& windows);
void BindQuestScreens(GameContext& context);
// The hands that show what to do; every place has them.
void ShowHints(Scene& scene);

} // namespace Purrfold
