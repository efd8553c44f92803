/*
 * The steps that an automerger's graph can name: find three like items, claim them, wait, merge
 * them, and look after stamina, sleep and the house. The merging tasks pass the items on as a list
 * of ids on the unit's blackboard: the search writes it, the merge or the cancelling clears it.
 * Items may vanish between two steps, so the tasks look the ids up on the board again. The graph's
 * file sets the order, and AutomergerGraph hands out the one graph that the units share.
 */
#include "agents/tasks/AutomergerTasks.h"

#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/ItemParts.h"
#include "state/money/Sale.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

using ItemIds = std::vector<ItemId>;

// Tasks around the three items of the present merge.
class MergeTask : public TaskOf<Automerger> {
public:
    void Read(TaskSettings& read) override { read("itemStatesList", _items); }

protected:
    ItemIds Items(Automerger& unit) const { return _items.Get(unit.variables); }
    // Leaves out ids whose item is gone, so the size of the result tells how many are still there.
    // The pointers are for the present step only; just the ids are kept from one step to the next.
    std::vector<const BoardItem*> Found(Automerger& unit) const {
        std::vector<const BoardItem*> found;
        for (const ItemId id : Items(unit))
            if (const BoardItem* item = unit.agents.world.board.Find(id)) found.push_back(item);
        return found;
    }
    Variable<ItemIds> _items;
};

constexpr std::size_t MERGED = 3;

// ---- Search and claim

class SearchForMergeableItemFields final : public MergeTask {
    // Takes the first kind with three free items: if the first kind has two and the second five,
    // three of the second are chosen. They are not claimed here, so ReserveMergeableItems has to
    // check them again.
    Outcome Begin(Automerger& unit) const override {
        const Board& board = unit.agents.world.board;
        for (const ItemData* kind :
             board.Indexes.GetUniqueItems(unit.state->GetLevelData()->ItemsToMergeTags)) {
            const auto& disabled = unit.state->ItemsDisabledFromMerge;
            const auto* cells = board.Indexes.GetItemsToMerge(kind->Name);
            if (!cells || std::ranges::find(disabled, kind->Name) != disabled.end()) continue;
            ItemIds free;
            for (const CellCoords cell : *cells) {
                const BoardItem* item = board.ItemAt(cell);
                // A worker of 0 means that nobody has claimed the item for that job.
                const bool isFree = item && item->CanInteract() && item->WorkerOf(ItemJob::Collect) == 0 &&
                                    item->WorkerOf(ItemJob::Merge) == 0;
                if (isFree && free.size() < MERGED) free.push_back(item->Id);
            }
            for (const ItemId item : free)
                unit.agents.world.selection.Clear(item);
            if (free.size() < MERGED) continue;
            _items.Set(unit.variables, std::move(free));
            return Outcome::Success;
        }
        return Outcome::Failure;
    }
};

class ReserveMergeableItems final : public MergeTask {
    // Claims all three or none: every check comes before the first SetWorker, so a failure leaves
    // no half claim behind. The size is checked too, because all_of is also true for an empty
    // list.
    Outcome Begin(Automerger& unit) const override {
        Board& board = unit.agents.world.board;
        const auto items = Found(unit);
        const bool areFree = std::ranges::all_of(items, [](const BoardItem* item) {
            return item->CanInteract() && !item->WorkerOf(ItemJob::Merge) &&
                   !item->WorkerOf(ItemJob::Collect);
        });
        if (items.size() < MERGED || !areFree) return Outcome::Failure;
        for (const BoardItem* item : items) {
            board.SetWorker(item->Id, ItemJob::Merge, unit.Id());
            board.SetUser(item->Id, ItemUser::Agent);
        }
        return Outcome::Success;
    }
};

class CancelReserveMergeableItems final : public MergeTask {
    // Frees only what this unit has claimed, so an item that another one took in the meantime
    // keeps its worker. It succeeds even when there is nothing to free, and can stand on any way
    // out of a merge.
    Outcome Begin(Automerger& unit) const override {
        Board& board = unit.agents.world.board;
        for (const BoardItem* item : Found(unit))
            if (item->WorkerOf(ItemJob::Merge) == unit.Id()) {
                board.SetWorker(item->Id, ItemJob::Merge, 0);
                board.SetUser(item->Id, ItemUser::Nobody);
            }
        _items.Clear(unit.variables);
        return Outcome::Success;
    }
};

class DoesMergeableItemsExist final : public MergeTask {
    Outcome Begin(Automerger& unit) const override { return Answer(Found(unit).size() == MERGED); }
};

// ---- The merge

class HighlightFieldsForMerge final : public MergeTask {
    // Emptied first, so that cells of an earlier merge are not counted among the three.
    Outcome Begin(Automerger& unit) const override {
        unit.highlighted.clear();
        for (const BoardItem* item : Found(unit))
            unit.highlighted.push_back(item->Cell);
        if (unit.highlighted.size() == MERGED) return Outcome::Success;
        LogError("Trying to highlight " + std::to_string(unit.highlighted.size()) + " fields for merge!");
        return Outcome::Failure;
    }
};
class UnhighlightFieldsForMerge final : public TaskOf<Automerger> {
    Outcome Begin(Automerger& unit) const override {
        unit.highlighted.clear();
        return Outcome::Success;
    }
};

class StartAutomergerProgressBar final : public MergeTask {
    Outcome Begin(Automerger& unit) const override {
        const auto items = Found(unit);
        if (items.empty()) return Outcome::Failure;
        // The product is a speed, so a higher multiplier shortens the wait: a MergeTime of 6 with
        // multiplier 1.5 and cat speed 2 takes 6 / 3 = 2 seconds. A speed of 0 or less gives
        // duration 0, and the bar is full at the first Continue.
        const float speed = unit.state->GetLevelData()->MergeTimeMultiplyer * unit.agents.CatSpeed();
        unit.run.duration = speed > 0 ? items[0]->Data->MergeTime / speed : 0;
        unit.progress = 0;
        return Outcome::Running;
    }
    Outcome Continue(Automerger& unit, float) const override {
        // Behavior adds the frame's seconds to elapsed before this call. After 0.5 of 2 seconds
        // progress is 0.25; the cap keeps a long last frame from going beyond 1.
        unit.progress = unit.run.duration > 0 ? std::min(1.f, unit.run.elapsed / unit.run.duration) : 1;
        return unit.progress >= 1 ? Outcome::Success : Outcome::Running;
    }
    // Also reached when an event interrupts the wait. A value below 0 lies outside the bar's range
    // of 0 to 1, so it cannot be taken for a bar that has just begun.
    void End(Automerger& unit) const override { unit.progress = -1; }
};

// The price and gain of one merge: one point of experience for one of stamina.
void Learn(Automerger& unit) {
    unit.state->SetExperience(unit.state->Experience() + 1);
    --unit.state->Stamina;
}

class MergeItems final : public MergeTask {
    Outcome Begin(Automerger& unit) const override {
        // Asked again because an item may have gone during the wait. Nothing has changed yet at
        // this point, so the graph can still take its "else".
        if (Found(unit).size() != MERGED) return Outcome::Failure;
        World& world = unit.agents.world;
        const Board::Act act(world.board);
        const ItemIds items = Items(unit);
        world.merging.Merge(items, FindFarthest(unit, items)->Cell); // the others fly there
        // With the list empty, a CancelReserveMergeableItems that follows finds nothing to free.
        _items.Clear(unit.variables);
        unit.highlighted.clear();
        Learn(unit);
        return Outcome::Success;
    }
};
// For a graph whose merges are done otherwise: `MergeItems` has it built in.
class ChangeAutomergerStatsAfterMerge final : public TaskOf<Automerger> {
    // Beside MergeItems in one graph it would count twice: two experience and two stamina for a
    // single merge.
    Outcome Begin(Automerger& unit) const override {
        Learn(unit);
        return Outcome::Success;
    }
};

// ---- Food and sleep

class HasLowStaminaToMerge final : public TaskOf<Automerger> {
    Outcome Begin(Automerger& unit) const override { return Answer(unit.state->Stamina <= 0); }
};
class CanReplenishStamina final : public TaskOf<Automerger> {
    Outcome Begin(Automerger&) const override {
        // Only asks, and spends nothing; the carrot is paid in ReplenishStamina, which can still
        // fail.
        return Answer(Player().Money->HasMoney(MoneyName::CARROTS, 1));
    }
};
class ReplenishStamina final : public TaskOf<Automerger> {
    // One carrot buys one point, so going from 0 to 3 takes three runs of this step. The point is
    // added inside the sale, and any answer but Sold is a failure.
    Outcome Begin(Automerger& unit) const override {
        return Answer(Sell({{StuffMoney(MoneyName::CARROTS, 1)}, {}, [&] {
                                ++unit.state->Stamina;
                                return true;
                            }}) == SaleAnswer::Sold);
    }
};

class ChangeActiveSleepStatus final : public TaskOf<Automerger> {
public:
    void Read(TaskSettings& read) override {
        read("status", _status);
        read("ChangeType", _changeType);
    }
    Outcome Begin(Automerger& unit) const override {
        // Any status but "SLEEP" counts as active.
        const bool isSleep = _status == "SLEEP";
        // Read before the status changes, so that the report gets the amount as it was, whatever
        // SetStatus does to it.
        const int spent = unit.state->ResourceSpent;
        unit.state->SetStatus(isSleep ? AutomergerStatus::SLEEP : AutomergerStatus::ACTIVE);
        if (isSleep)
            unit.agents.automergers.ReportStop(*unit.state, spent, _changeType);
        else
            unit.agents.automergers.ReportStart(*unit.state);
        return Outcome::Success;
    }

private:
    std::string _status = "ACTIVE", _changeType = "Auto";
};

class IsAutomergerHouseNear final : public TaskOf<Automerger> {
public:
    void Read(TaskSettings& read) override { read("targetItemField", _targetItemField); }
    Outcome Begin(Automerger& unit) const override {
        const auto house = unit.agents.automergers.GetAutomergerHouse();
        // Without a house the variable keeps what it held before.
        if (house) _targetItemField.Set(unit.variables, *house);
        return Answer(house.has_value());
    }

private:
    Variable<CellCoords> _targetItemField;
};

class IsAutomergerHouseUnder final : public TaskOf<Automerger> {
public:
    void Read(TaskSettings& read) override { read("targetItemField", _targetItemField); }
    Outcome Begin(Automerger& unit) const override {
        const auto cell = CellUnder(unit);
        if (!cell) return Outcome::Failure;
        // Set before the question is answered: the variable holds the cell under the unit even
        // when no house stands there. Only a unit without a cell leaves it as it was.
        _targetItemField.Set(unit.variables, *cell);
        const BoardItem* item = unit.agents.world.board.ItemAt(*cell);
        return Answer(item && ItemPartsLoader::Instance().IsAutomergerHouse(item->Name()));
    }

private:
    Variable<CellCoords> _targetItemField;
};

class SetAutomergerInfo final : public TaskOf<Automerger> {
    Outcome Begin(Automerger& unit) const override {
        unit.agents.world.selection.Select(unit.state);
        return Outcome::Success;
    }
};

struct AutomergerMind {
    // The task table is a temporary. That is enough, because the graph makes its tasks from it
    // while it is being built and keeps no view of it.
    BehaviorGraph graph{"automerger", AllTasks()};

    static TaskKinds AllTasks() {
        TaskKinds tasks = MovingTasks();
        // The file must use these names, not those of the classes: "HasLowStamina" makes a
        // HasLowStaminaToMerge. They stand behind the moving tasks, and the graph takes the first
        // match, so a moving task of the same name would win.
        const TaskKinds own{
            {"SearchForMergeableItemFields", MakeTask<SearchForMergeableItemFields>},
            {"ReserveMergeableItems", MakeTask<ReserveMergeableItems>},
            {"CancelReserveMergeableItems", MakeTask<CancelReserveMergeableItems>},
            {"DoesMergeableItemsExist", MakeTask<DoesMergeableItemsExist>},
            {"HighlightFieldsForMerge", MakeTask<HighlightFieldsForMerge>},
            {"UnhighlightFieldsForMerge", MakeTask<UnhighlightFieldsForMerge>},
            {"StartAutomergerProgressBar", MakeTask<StartAutomergerProgressBar>},
            {"MergeItems", MakeTask<MergeItems>},
            {"HasLowStamina", MakeTask<HasLowStaminaToMerge>},
            {"CanReplenishStamina", MakeTask<CanReplenishStamina>},
            {"ReplenishStamina", MakeTask<ReplenishStamina>},
            {"ChangeActiveSleepStatus", MakeTask<ChangeActiveSleepStatus>},
            {"IsAutomergerHouseNear", MakeTask<IsAutomergerHouseNear>},
            {"IsAutomergerHouseUnder", MakeTask<IsAutomergerHouseUnder>},
            {"ChangeAutomergerStatsAfterMerge", MakeTask<ChangeAutomergerStatsAfterMerge>},
            {"SetAutomergerInfo", MakeTask<SetAutomergerInfo>},
        };
        tasks.insert(tasks.end(), own.begin(), own.end());
        return tasks;
    }
};

} // namespace

// Each Behavior keeps a reference to its graph, so the graph must outlive the units that follow
// it.
const BehaviorGraph& AutomergerGraph() {
    return Service<AutomergerMind>().graph;
}

} // namespace Purrfold
