/*
 * Joins the task lists of the cat files into one behavior graph and keeps the two variables in
 * which a cat notes the items reserved for it. CatReservations counts those variables, while
 * CancelCatReservations also takes the cat off the board's record of workers. The remaining
 * functions are helpers for tasks: they find the usable cell below an agent, pick an item to walk
 * to, and turn a carried item into a bubble.
 */
#include "agents/tasks/CatTasks.h"

#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "board/World.h"

namespace Purrfold {

namespace {

TaskKinds AllCatTasks() {
    TaskKinds all;
    for (const TaskKinds& some : {MovingTasks(), CatSearchTasks(), CatWorkTasks(), CatAttackTasks(),
                                  CatHouseTasks(), CatConditions()})
        all.insert(all.end(), some.begin(), some.end());
    return all;
}

struct CatMind {
    BehaviorGraph graph{"cat", AllCatTasks()};
    // The game asks for these two by name.
    Variable<ItemId> collectable, buildable;

    CatMind() {
        collectable.Bind(graph.SlotOf("Current Reserved Collectable"));
        buildable.Bind(graph.SlotOf("Current Reserved Buildable"));
    }
};

} // namespace

const BehaviorGraph& CatGraph() {
    return Service<CatMind>().graph;
}

int CatReservations(Cat& cat) {
    const CatMind& mind = Service<CatMind>();
    return int(mind.collectable.Find(cat.variables) != nullptr) +
           int(mind.buildable.Find(cat.variables) != nullptr);
}

void CancelCatReservations(Cat& cat) {
    const CatMind& mind = Service<CatMind>();
    Board& board = cat.agents.world.board;
    for (const auto& [item, job] :
         {std::pair(&mind.collectable, ItemJob::Collect), std::pair(&mind.buildable, ItemJob::Build)}) {
        const BoardItem* held = board.Find(item->Get(cat.variables));
        // The item may have gone, or the job may have passed to another worker; only this cat's
        // own claim is withdrawn. The variable is cleared in either case.
        if (held && held->WorkerOf(job) == cat.Id()) board.SetWorker(held->Id, job, 0);
        item->Clear(cat.variables);
    }
}

void PutIntoBubble(Cat& cat) {
    const auto item = cat.state->Item();
    if (!item) return;
    // Name, amount and ID are still needed below, so the item is fetched before the state lets go
    // of it.
    cat.state->DropItem();
    auto& bubbles = cat.agents.world.bubbles;
    const std::vector<BubbleItemData> content{{item->Name, item->Amount, item->ID}};
    if (const auto cell = CellUnder(cat))
        bubbles.Create(*cell, content);
    else
        bubbles.CreateAtInitialPosition(content);
}

std::optional<CellCoords> CellUnder(const Agent& agent) {
    const CellCoords cell = agent.Cell();
    return agent.agents.world.board.IsUsable(cell) ? std::optional(cell) : std::nullopt;
}

const BoardItem* FindFarthest(const Agent& agent, const std::vector<ItemId>& items) {
    const BoardItem* farthest = nullptr;
    const auto distance = [&](const BoardItem* item) {
        return Distance(agent.Place(), MiddleOf(item->Cell));
    };
    // Ids that are no longer on the board are skipped, so an empty or wholly outdated list gives
    // null.
    for (const ItemId id : items)
        if (const BoardItem* item = agent.agents.world.board.Find(id))
            if (!farthest || distance(item) > distance(farthest)) farthest = item;
    return farthest;
}

} // namespace Purrfold
