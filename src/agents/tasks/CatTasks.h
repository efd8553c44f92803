// All that a cat can do and ask itself; `content/Behaviors/cat.json` makes a life of it.
#pragma once

#include "agents/behavior/BehaviorGraph.h"

namespace Purrfold {

class Cat;

using TaskKinds = std::vector<TaskKind>;

TaskKinds MovingTasks(); // for automergers, too
TaskKinds CatSearchTasks();
TaskKinds CatWorkTasks();
TaskKinds CatAttackTasks();
TaskKinds CatHouseTasks();
TaskKinds CatConditions();

const BehaviorGraph& CatGraph();
int CatReservations(Cat& cat); // how many items wait for it
void CancelCatReservations(Cat& cat);
void PutIntoBubble(Cat& cat); // what it carries

// Its cell, unless that lies below a cloud or off the land.
std::optional<CellCoords> CellUnder(const Agent& agent);
const BoardItem* FindFarthest(const Agent& agent, const std::vector<ItemId>& items); // the first of equals

} // namespace Purrfold
