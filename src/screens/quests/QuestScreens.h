// All that is seen of the quests. The composition root binds it once.
#pragma once

#include "engine/time/Task.h"

namespace Purrfold {

class GameContext;
class Scene;
class World;
class WindowManager;

void RegisterQuestWindows(WindowManager& windows);
void BindQuestScreens(GameContext& context);
// What this board wants, before its first play; ends when the player has seen it.
Task<> ShowMainQuest(const World& world);
// The hands that show what to do; every place has them.
void ShowHints(Scene& scene);

} // namespace Purrfold
