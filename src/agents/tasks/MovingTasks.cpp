// Walking, waiting and being carried.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ItemData.h"
#include "framework/scene/AnimConstants.h"

namespace Purrfold {

namespace {

// The common part of walking. A derived Start chooses the target and calls WalkTo, which stores
// the walk in agent.run; Update then moves the agent step by step. The methods are const, so the
// task itself holds settings only and whatever belongs to one walk must go into agent.run.
class WalkTask : public BehaviorTask {
public:
    void Read(TaskSettings& read) override {
        read("speedMultiplyer", _speedMultiplyer);
        read("stopDistance", _stopDistance);
        read("waitActionFinish", _waitActionFinish);
    }
    Outcome Update(Agent& agent, float seconds) const override {
        // Tested before the step, so an agent that is already near enough succeeds without moving.
        if (Distance(agent.Place(), agent.run.target) <= agent.run.stopDistance) return Outcome::Success;
        constexpr float secondsToFullSpeed = 0.35f; // it starts softly
        // Effort begins at 0.2, is 0.6 after 0.14 seconds and reaches its limit of 1 after 0.28.
        // Without the 0.2 the first step, at elapsed 0, would go nowhere.
        const float effort = std::min(1.f, 0.2f + agent.run.elapsed / secondsToFullSpeed);
        agent.StepTowards(agent.run.target, agent.run.speed * effort * seconds);
        // When nobody waits for the arrival, the task takes a single step and lets the graph go
        // on.
        return _waitActionFinish ? Outcome::Running : Outcome::Success;
    }

protected:
    Outcome WalkTo(Agent& agent, Vec2 target, float stopDistance) const {
        agent.Face(target);
        agent.run.target = target;
        // Speed and stop distance come in units, but places on the board are in cells, so both are
        // divided here. Callers must hand over stopDistance in units, or it would be scaled down
        // wrongly.
        agent.run.speed = agent.WalkingSpeed() * _speedMultiplyer / UNITS_PER_CELL * agent.agents.CatSpeed();
        agent.run.stopDistance = stopDistance / UNITS_PER_CELL;
        return Outcome::Running;
    }

    float _speedMultiplyer = 50, _stopDistance = 0.1f;
    bool _waitActionFinish = true;
};

// Beside the thing that lies there, on the side from which it comes.
Vec2 BesideItemOf(CellCoords cell, const Agent& agent) {
    // With a middle of (5.5, 3.5) and an agent at x = 4, the walk ends at (5.16, 3.72); an agent
    // at x = 5.5 or more goes to x = 5.84.
    constexpr Vec2 beside{0.34f, 0.22f};
    const Vec2 middle = MiddleOf(cell);
    return middle + Vec2{agent.Place().x < middle.x ? -beside.x : beside.x, beside.y};
}

// Walks to a cell and remembers what lay there at the start, so that Update can notice a change.
// The cell is chosen once, in Start; a later change of the variable does not turn the agent round.
class MoveToField : public WalkTask {
public:
    void Read(TaskSettings& read) override {
        WalkTask::Read(read);
        read("targetField", _targetField);
        read("interruptOnFieldChange", _interruptOnFieldChange);
        read("useAttackStopDistance", _useAttackStopDistance);
    }
    Outcome Start(Agent& agent) const override {
        const auto cell = Target(agent);
        if (!cell) return Outcome::Failure;
        agent.run.cell = *cell;
        // ItemOn reads run.cell, so the cell must be stored first.
        agent.run.item = ItemOn(agent);
        // An attacker aims at the middle and stops at its own reach; the others go to a spot
        // beside the item.
        if (_useAttackStopDistance) return WalkTo(agent, MiddleOf(*cell), agent.AttackStopDistance());
        return WalkTo(agent, BesideItemOf(*cell, agent), _stopDistance);
    }
    Outcome Update(Agent& agent, float seconds) const override {
        // An empty field is remembered as ItemId::None, so an item that appears on it counts as a
        // change just like one that disappears or is replaced.
        const bool hasChanged =
            ItemOn(agent) != agent.run.item || !agent.agents.world.board.IsActive(agent.run.cell);
        if (_interruptOnFieldChange && hasChanged) return Outcome::Failure;
        const Outcome outcome = WalkTask::Update(agent, seconds);
        // WalkTo turned the agent to the spot beside the item; now that it stands there, it has to
        // look at the item itself.
        if (outcome == Outcome::Success) agent.Face(MiddleOf(agent.run.cell));
        return outcome;
    }

protected:
    // Derived classes choose another cell here; no value makes Start fail before anything is
    // stored.
    virtual std::optional<CellCoords> Target(Agent& agent) const {
        const CellCoords* cell = _targetField.Find(agent.variables);
        return cell ? std::optional(*cell) : std::nullopt;
    }

private:
    static ItemId ItemOn(const Agent& agent) {
        const BoardItem* item = agent.agents.world.board.ItemAt(agent.run.cell);
        return item ? item->Id : ItemId::None;
    }
    Variable<CellCoords> _targetField;
    bool _interruptOnFieldChange = false, _useAttackStopDistance = false;
};

// To the farthest of them: on its way it comes closest to all.
class MoveToClosestOfItems final : public MoveToField {
public:
    void Read(TaskSettings& read) override {
        MoveToField::Read(read);
        read("itemStatesList", _items);
    }

private:
    std::optional<CellCoords> Target(Agent& agent) const override {
        // Ids that have left the board don't matter as long as one item is still found; with none
        // the walk fails.
        const BoardItem* item = FindFarthest(agent, _items.Get(agent.variables));
        return item ? std::optional(item->Cell) : std::nullopt;
    }
    Variable<std::vector<ItemId>> _items;
};

// To whatever place the variable tells; an enemy may move on meanwhile.
class MoveToPoint final : public WalkTask {
public:
    void Read(TaskSettings& read) override {
        WalkTask::Read(read);
        read("targetPos", _targetPos);
        read("targetEnemy", _targetEnemy);
        read("useAttackStopDistance", _useAttackStopDistance);
    }
    Outcome Start(Agent& agent) const override {
        const auto target = Target(agent);
        if (!target) return Outcome::Failure;
        return WalkTo(agent, *target, _useAttackStopDistance ? agent.AttackStopDistance() : _stopDistance);
    }
    // The target is looked up anew at each update, which is how the agent follows a moving enemy.
    // Speed and stop distance stay as Start set them, and the walk fails once the enemy is dead or
    // gone.
    Outcome Update(Agent& agent, float seconds) const override {
        const auto target = Target(agent);
        if (!target) return Outcome::Failure;
        agent.run.target = *target;
        agent.Face(*target);
        return WalkTask::Update(agent, seconds);
    }

private:
    std::optional<Vec2> Target(Agent& agent) const {
        // A set enemy variable wins over targetPos. If that enemy is dead, there is no falling
        // back to the point.
        if (const std::int64_t* id = _targetEnemy.Find(agent.variables)) {
            const Enemy* enemy = agent.agents.enemies.Find(*id);
            return enemy && !enemy->IsDead() ? std::optional(enemy->Place()) : std::nullopt;
        }
        const Vec2* place = _targetPos.Find(agent.variables);
        return place ? std::optional(*place) : std::nullopt;
    }
    Variable<Vec2> _targetPos;
    Variable<std::int64_t> _targetEnemy;
    bool _useAttackStopDistance = false;
};

// A stroll towards a random cell, limited by time and not by arrival: its Update neither checks
// the distance nor starts softly, so it does not call the one in WalkTask.
class MoveToRandomPoint final : public WalkTask {
public:
    // Turns the inherited default round before the settings are read, so Read can still switch
    // waiting on.
    MoveToRandomPoint() { _waitActionFinish = false; }
    void Read(TaskSettings& read) override {
        WalkTask::Read(read);
        read("duration", _duration);
        read("range", _range);
    }
    Outcome Start(Agent& agent) const override {
        const auto cell = _range > 0 ? FindStroll(agent) : GetRandomField(agent.agents.world.board);
        return cell ? WalkTo(agent, agent.agents.cats.GetCellPosition(*cell, 30), 0) : Outcome::Failure;
    }
    Outcome Update(Agent& agent, float seconds) const override {
        // With waiting on, the task stays Running even at its target until the duration is over,
        // and then ends as a Failure. A graph must expect that answer as the usual end of a
        // stroll.
        if (agent.run.elapsed > _duration) return Outcome::Failure;
        agent.StepTowards(agent.run.target, agent.run.speed * seconds);
        return _waitActionFinish ? Outcome::Running : Outcome::Success;
    }

private:
    // On living land; who has left it comes back. Rather where it hides no item and stands in nobody's way.
    std::optional<CellCoords> FindStroll(const Agent& agent) const {
        const Board& board = agent.agents.world.board;
        const auto isAlive = [&](CellCoords cell) { return board.IsActive(cell); };
        constexpr int many = 60;
        const auto cells = CollectNearestCells(board, agent.Cell(), many, _range, isAlive);
        if (cells.empty()) {
            // No active cell within the range: the search is repeated with SEARCH_RANGE for a
            // single cell, and only if that finds none does any random field do.
            const auto home = CollectNearestCells(board, agent.Cell(), 1, SEARCH_RANGE, isAlive);
            return home.empty() ? GetRandomField(board) : home[0];
        }
        const auto quiet = Where(cells, [&](CellCoords cell) { return !IsCrowded(agent, cell); });
        const auto free = Where(quiet, [&](CellCoords cell) { return board.IsEmpty(cell); });
        // The lists narrow from cells to quiet to free, and the strictest one with something in it
        // is drawn from. If 10 cells are found, 4 of them quiet and none of those empty, the draw
        // is among the 4. Since cells is not empty here, Draw gets at least one.
        return agent.agents.Draw(!free.empty() ? free : !quiet.empty() ? quiet : cells);
    }
    // Takes the list by value, because the caller needs the unfiltered one as a fallback.
    template <class Test> static std::vector<CellCoords> Where(std::vector<CellCoords> cells, Test test) {
        std::erase_if(cells, std::not_fn(test));
        return cells;
    }
    static bool IsCrowded(const Agent& agent, CellCoords cell) {
        // The agent must not crowd itself out, and hidden cats take no room. A cat exactly one
        // cell away is not in the way yet.
        return std::ranges::any_of(agent.agents.cats.All(), [&](const auto& other) {
            return other.get() != &agent && !other->isHidden && Distance(other->Place(), MiddleOf(cell)) < 1;
        });
    }

    float _duration = 3;
    int _range = 0; // in cells; 0: anywhere
};

// Moves the agent at once, without a walk. An unset variable leaves it where it is and gives a
// negative answer.
class SetPosition final : public BehaviorTask {
public:
    void Read(TaskSettings& read) override { read("targetPos", _targetPos); }
    Outcome Start(Agent& agent) const override {
        const Vec2* place = _targetPos.Find(agent.variables);
        if (place) agent.SetPlace(*place);
        return Answer(place != nullptr);
    }

private:
    Variable<Vec2> _targetPos;
};

class WaitTask final : public BehaviorTask {
public:
    void Read(TaskSettings& read) override {
        read("min", _min);
        read("max", _max);
    }
    Outcome Start(Agent& agent) const override {
        // A max below min is raised to min, so a wait with min 2 and the default max of 0 lasts 2
        // seconds.
        agent.run.duration = agent.agents.random.Range(_min, std::max(_min, _max));
        return Outcome::Running;
    }
    Outcome Update(Agent& agent, float) const override {
        return agent.run.elapsed >= agent.run.duration ? Outcome::Success : Outcome::Running;
    }

private:
    float _min = 1, _max = 0; // seconds
};

class Chance final : public BehaviorTask {
public:
    void Read(TaskSettings& read) override { read("percent", _percent); }
    Outcome Start(Agent& agent) const override {
        // A percent of 30 succeeds on draws from 0 to 29, and a percent of 0 never does.
        return Answer(agent.agents.random.Range(0, 100) < _percent);
    }

private:
    int _percent = 50;
};

// The clips that all cats and helpers have, by what they mean.
class SetAnimation final : public BehaviorTask {
public:
    void Read(TaskSettings& read) override {
        read("animation", _animation);
        read("loop", _loop);
    }
    Outcome Start(Agent& agent) const override {
        agent.Play(ClipFor(agent), _loop);
        return Outcome::Success;
    }

private:
    std::string ClipFor(Agent& agent) const {
        if (_animation == "FLYING") return AnimConstants::CAT_FLYING;
        if (_animation == "COLLECT" || _animation == "MERGE") return AnimConstants::CAT_COLLECT;
        if (_animation == "DRAG") return AnimConstants::CAT_DRAG;
        // The known words must be tried before this line, as it passes on whatever is left as the
        // name of a clip.
        if (_animation != "IDLE") return _animation; // a clip of its own
        // Drawn once per start, so a looping idle clip stays the same until the task starts again.
        return agent.agents.random.Range(0, 2) == 0 ? AnimConstants::CAT_STAY : AnimConstants::CAT_STAY2;
    }
    std::string _animation = "FLYING";
    bool _loop = true;
};

// ---- In the player's hand

class ApplyMouseDragInput final : public TaskOf<Cat> {
    // Follows the hand from the very first call instead of waiting for the next update.
    Outcome Begin(Cat& cat) const override { return Continue(cat, 0); }
    Outcome Continue(Cat& cat, float) const override {
        if (!cat.held) return Outcome::Success;
        // Facing comes before moving: once the cat stands at the held point, there is no direction
        // left to look in. The point need not come from a finger, as GatherAndMerge sets held as
        // well.
        cat.Face(*cat.held);
        cat.SetPlace(*cat.held);
        return Outcome::Running;
    }
};

class TakeCellUnder final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("targetItemField", _targetItemField); }
    Outcome Begin(Cat& cat) const override {
        const auto cell = CellUnder(cat);
        const BoardItem* item = cell ? cat.agents.world.board.ItemAt(*cell) : nullptr;
        // The item's own cell is stored and not the one below the cat, because StartCatProgressBar
        // goes on only while item->Cell equals this variable.
        if (item) _targetItemField.Set(cat.variables, item->Cell);
        return Answer(item != nullptr);
    }

private:
    Variable<CellCoords> _targetItemField;
};

class TriggerCatDragQuestAims final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        Board& board = cat.agents.world.board;
        // Off the board is a Failure; a cell without an item is a Success that moves no aim.
        if (!board.IsCell(cat.Cell())) return Outcome::Failure;
        if (const BoardItem* item = board.ItemAt(cat.Cell())) {
            board.ProgressAim("cat_drag_on", {item->Name()});
            board.ProgressAim("cat_drag_on_tag", {item->Data->Tags});
        }
        return Outcome::Success;
    }
};

// ---- Carrying home

class MoveToEmptyField final : public WalkTask {
public:
    void Read(TaskSettings& read) override {
        WalkTask::Read(read);
        read("targetEmptyField", _targetEmptyField);
    }
    Outcome Start(Agent& agent) const override {
        const CellCoords* cell = _targetEmptyField.Find(agent.variables);
        // The cast holds for cats only. MovingTasks also serves automergers, so their graph must
        // not use this task.
        const auto item = static_cast<Cat&>(agent).state->Item();
        if (!cell || !item) return Outcome::Failure;
        // Footprint counts from run.cell, so this has to come before the reservations.
        agent.run.cell = *cell;
        Board& board = agent.agents.world.board;
        // The whole area under the item is reserved, so that nothing else settles there during the
        // walk; one refused cell fails the start.
        for (const CellCoords under : Footprint(agent, *item))
            if (!board.Reserve(under, item)) return Outcome::Failure;
        return WalkTo(agent, BesideItemOf(*cell, agent), _stopDistance);
    }
    Outcome Update(Agent& agent, float seconds) const override {
        const auto item = static_cast<Cat&>(agent).state->Item();
        // Reservations are checked before each step, and the loss of a single cell ends the walk
        // instead of leading the cat to a taken place.
        for (const CellCoords under : Footprint(agent, *item))
            if (!IsOurs(agent, under, *item)) return Outcome::Failure;
        return WalkTask::Update(agent, seconds);
    }
    void Stop(Agent& agent) const override {
        const auto item = static_cast<Cat&>(agent).state->Item();
        if (!item) return;
        // Only cells still reserved for this very item are released; one that has since gone to
        // another item keeps its new reservation.
        for (const CellCoords under : Footprint(agent, *item))
            if (IsOurs(agent, under, *item)) agent.agents.world.board.CancelReserve(under);
    }

private:
    // The cells the item would cover, counted from run.cell: a 2 by 1 item at (4, 7) covers (4, 7)
    // and (5, 7). Without item data the list is empty, so nothing is reserved and the walk goes
    // ahead.
    static std::vector<CellCoords> Footprint(const Agent& agent, const ItemState& item) {
        std::vector<CellCoords> cells;
        const ItemData* data = item.GetProto(); // none when it has left the tables: a bubble will take it
        for (int x = 0; data && x < data->Width; ++x)
            for (int y = 0; y < data->Height; ++y)
                cells.push_back({agent.run.cell.X + x, agent.run.cell.Y + y});
        return cells;
    }
    static bool IsOurs(const Agent& agent, CellCoords cell, const ItemState& item) {
        const FieldState* ground = agent.agents.world.board.Find(cell);
        // Compares the object and not its name, so an equal item in another cat's paws does not
        // pass for this one.
        return ground && ground->ItemReserve && ground->ItemReserve->State.get() == &item;
    }
    Variable<CellCoords> _targetEmptyField;
};

} // namespace

// Each name is paired with the maker of its task. SetAnimation stands under two names, one for
// cats and one for automergers, so a change to it reaches both.
TaskKinds MovingTasks() {
    return {{"MoveToField", MakeTask<MoveToField>},
            {"MoveToClosestOfItems", MakeTask<MoveToClosestOfItems>},
            {"MoveToPoint", MakeTask<MoveToPoint>},
            {"MoveToRandomPoint", MakeTask<MoveToRandomPoint>},
            {"SetPosition", MakeTask<SetPosition>},
            {"Wait", MakeTask<WaitTask>},
            {"Chance", MakeTask<Chance>},
            {"SetCatAnimation", MakeTask<SetAnimation>},
            {"SetAutomergerAnimation", MakeTask<SetAnimation>},
            {"ApplyMouseDragInput", MakeTask<ApplyMouseDragInput>},
            {"TakeCellUnder", MakeTask<TakeCellUnder>},
            {"TriggerCatDragQuestAims", MakeTask<TriggerCatDragQuestAims>},
            {"MoveToEmptyField", MakeTask<MoveToEmptyField>}};
}

} // namespace Purrfold
