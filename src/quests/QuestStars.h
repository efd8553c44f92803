// How many of a level's stars a quest earns, and which ones the player would leave behind.
#pragma once

namespace Purrfold {

struct QuestData;

int StarsFor(const QuestData& quest);
int StarsOfIsland(); // of all its quests
// With its claim the island is won, and left.
bool EndsIsland(const QuestData& quest);
// Whether another quest of the island, still running, has one to give.
bool IsStarLeft();

} // namespace Purrfold
