// How many of a level's stars a quest earns.
#pragma once

namespace Purrfold {

struct QuestData;

int StarsFor(const QuestData& quest);

} // namespace Purrfold
