// What a cat asks itself before it decides.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemData.h"
#include "state/outside/Location.h"

namespace Purrfold {

namespace {

// An item that can be worked on, at its own cell.
const BoardItem* WorkableAt(const Cat& cat, CellCoords cell) {
    const World& world = cat.agents.world;
    const BoardItem* item = world.board.ItemAt(cell);
    // ItemAt can answer for a cell that is not the item's own, so the cells are compared; callers
    // that start from any covered cell pass the item's Cell instead. In a finished level nothing
    // is workable, and every condition built on this fails.
    const bool isWorkable = item && item->Cell == cell && item->CanInteract() && world.board.IsAwake(*item) &&
                            !world.levelState.IsFinished;
    return isWorkable ? item : nullptr;
}

using ItemTest = bool (*)(const Cat&, const BoardItem&);
bool IsCollectable(const Cat& cat, const BoardItem& item) {
    return cat.agents.world.collecting.CanCollect(item);
}
bool IsBuildable(const Cat& cat, const BoardItem& item) {
    return cat.agents.world.collecting.CanBuild(item);
}
// Goes by the item's data alone, not by the health it has left.
bool IsBreakable(const Cat&, const BoardItem& item) {
    return item.Data->CatBreakable && item.Data->HealthPower > 0;
}

// Whether the cell's item is what it should be; keeps which one it is.
template <ItemTest Test> class IsItemOnField : public TaskOf<Cat> {
public:
    // The name of the setting under which the found item's id is handed on; each derived struct
    // supplies its own.
    explicit IsItemOnField(const char* found)
        : _foundName(found) {}
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read(_foundName, _found);
        read("forceCollectOnly", _forceCollectOnly);
    }
    Outcome Begin(Cat& cat) const override {
        const CellCoords* cell = _targetItemField.Find(cat.variables);
        const BoardItem* item = cell ? WorkableAt(cat, *cell) : nullptr;
        // The order matters: the null check comes first, because both tests that follow take the
        // item by reference.
        if (!item || !Test(cat, *item) || !MayTake(cat, *item)) return Outcome::Failure;
        // Written only on success. After a failure the variable still holds the id from an earlier
        // run, so the outcome must be looked at before the id is used.
        _found.Set(cat.variables, item->Id);
        return Outcome::Success;
    }

private:
    // Unasked, it begins nothing below the player's hand.
    bool MayTake(const Cat& cat, const BoardItem& item) const {
        // Holds only for the collecting variant, and only while the player drags something. It
        // need not be this item: any drag holds back all draggable ones.
        const bool isInTheWay =
            Test == &IsCollectable && item.Data->Draggable && cat.agents.world.hand.IsDragging();
        // With forceCollectOnly set, both hindrances are ignored. Without it, an item marked
        // ForceCollect is refused even when nobody is dragging.
        return _forceCollectOnly || (!item.Data->ForceCollect && !isInTheWay);
    }

    const char* _foundName;
    Variable<CellCoords> _targetItemField;
    Variable<ItemId> _found;
    bool _forceCollectOnly = false; // also what cats take only when they are asked
};
// The id goes out as lastFoundCollectable, the same setting name that IsCollectableItemUnder reads
// back.
struct IsCollectableItemOnField final : IsItemOnField<IsCollectable> {
    IsCollectableItemOnField()
        : IsItemOnField("lastFoundCollectable") {}
};
struct IsBuildableItemOnField final : IsItemOnField<IsBuildable> {
    IsBuildableItemOnField()
        : IsItemOnField("lastFoundBuildable") {}
};
struct IsBreakableItemOnField final : IsItemOnField<IsBreakable> {
    IsBreakableItemOnField()
        : IsItemOnField("lastFoundBreakable") {}
};

// Whether the cat still stands at the very item.
template <ItemTest Test> class IsItemUnder : public TaskOf<Cat> {
public:
    explicit IsItemUnder(const char* item)
        : _itemName(item) {}
    void Read(TaskSettings& read) override { read(_itemName, _item); }
    Outcome Begin(Cat& cat) const override {
        const auto cell = CellUnder(cat);
        const BoardItem* under = cell ? cat.agents.world.board.ItemAt(*cell) : nullptr;
        // Passing the item's own Cell lets the check in WorkableAt succeed whichever of its cells
        // the cat stands on.
        const BoardItem* item = under ? WorkableAt(cat, under->Cell) : nullptr;
        // The test is asked anew, since the item may have changed while the cat walked. Comparing
        // ids turns down another item of the same kind that has taken the place.
        return Answer(item && Test(cat, *item) && item->Id == _item.Get(cat.variables));
    }

private:
    const char* _itemName;
    Variable<ItemId> _item;
};
struct IsCollectableItemUnder final : IsItemUnder<IsCollectable> {
    IsCollectableItemUnder()
        : IsItemUnder("lastFoundCollectable") {}
};
// Reads buildableItem, the setting name that the building claims use too, whereas
// IsBuildableItemOnField writes lastFoundBuildable.
struct IsBuildableItemUnder final : IsItemUnder<IsBuildable> {
    IsBuildableItemUnder()
        : IsItemUnder("buildableItem") {}
};

class IsBreakableItemNear final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("targetItemField", _targetItemField); }
    Outcome Begin(Cat& cat) const override {
        const Board& board = cat.agents.world.board;
        // One cell is enough, so only one is asked for. That the item can be broken follows from
        // the BREAK index; the filter adds only that it is workable now.
        const auto cells = NearestOf(board, board.Indexes.ItemsForCats.Get(BoardIndexes::BREAK), cat.Cell(),
                                     1, cat.data.InteractionRange,
                                     [&](CellCoords cell) { return WorkableAt(cat, cell) != nullptr; });
        // When nothing is near, the old target cell stays as it was.
        if (!cells.empty()) _targetItemField.Set(cat.variables, cells[0]);
        return Answer(!cells.empty());
    }

private:
    Variable<CellCoords> _targetItemField;
};

class IsEnemyNear final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetEnemy", _targetEnemy);
        read("searchDistanceMultiplyer", _searchDistanceMultiplyer);
    }
    Outcome Begin(Cat& cat) const override {
        // The range is set in units and turned into cells here, because the cat's place is
        // measured in cells.
        const float range =
            float(cat.data.AttackInitiationRange * _searchDistanceMultiplyer) / UNITS_PER_CELL;
        const Enemy* enemy = cat.agents.enemies.CollectEnemyNearestInRange(cat.Place(), range);
        // A miss clears the id. Otherwise an attack task could still find the earlier enemy by it,
        // though that one is out of range by now.
        if (enemy)
            _targetEnemy.Set(cat.variables, enemy->Id());
        else
            _targetEnemy.Clear(cat.variables);
        return Answer(enemy != nullptr);
    }

private:
    Variable<std::int64_t> _targetEnemy;
    // Left at zero the range is zero as well, so the graph has to give a multiplier for the search
    // to reach anywhere.
    int _searchDistanceMultiplyer = 0;
};

class IsFieldEmptyForCat final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("targetEmptyField", _targetEmptyField); }
    Outcome Begin(Cat& cat) const override {
        const CellCoords* cell = _targetEmptyField.Find(cat.variables);
        // A cell that was never set counts as not empty, so the answer is no.
        return Answer(cell && cat.agents.world.board.IsEmpty(*cell));
    }

private:
    Variable<CellCoords> _targetEmptyField;
};

class HasItemAbove final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override { return Answer(cat.state->HasItem()); }
};
// No stamina is compared here; the cat's state decides by its own rule.
class HasLowStamina final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override { return Answer(cat.state->IsGoingToSleep()); }
};
class IsCamp final : public TaskOf<Cat> {
    Outcome Begin(Cat&) const override { return Answer(Service<Location>().IsCamp()); }
};

class IsCatsMaxCountExeeded final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override { read("orEquals", _orEquals); }
    Outcome Begin(Cat& cat) const override {
        const int most = ConstantsLoader::Instance().Get().MaxActiveCats;
        // With MaxActiveCats at 5 the plain question is true from 6 waking cats on, and with
        // orEquals from 5 on.
        return Answer(cat.agents.cats.NotSleepingCatsCount() > (_orEquals ? most - 1 : most));
    }

private:
    bool _orEquals = false;
};

} // namespace

// The names are plain strings, so the compiler does not notice when one of them no longer matches
// the name it is looked up by.
TaskKinds CatConditions() {
    return {{"IsCollectableItemOnField", MakeTask<IsCollectableItemOnField>},
            {"IsCollectableItemUnder", MakeTask<IsCollectableItemUnder>},
            {"IsBuildableItemOnField", MakeTask<IsBuildableItemOnField>},
            {"IsBuildableItemUnder", MakeTask<IsBuildableItemUnder>},
            {"IsBreakableItemOnField", MakeTask<IsBreakableItemOnField>},
            {"IsBreakableItemNear", MakeTask<IsBreakableItemNear>},
            {"IsEnemyNear", MakeTask<IsEnemyNear>},
            {"IsFieldEmptyForCat", MakeTask<IsFieldEmptyForCat>},
            {"HasItemAbove", MakeTask<HasItemAbove>},
            {"HasLowStamina", MakeTask<HasLowStamina>},
            {"IsCamp", MakeTask<IsCamp>},
            {"IsCatsMaxCountExeeded", MakeTask<IsCatsMaxCountExeeded>}};
}

} // namespace Purrfold
