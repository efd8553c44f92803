// Cats throw balls of yarn at slimes and weeds until they are gone.
#include "agents/Cat.h"
#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/World.h"
#include "data/catalogue/ItemData.h"

namespace Purrfold {

namespace {

// Lets a cat throw at an enemy or at a board item and hand over the damage. The launch works out
// how long the flight lasts and leaves a delay in the cat's variables, and both damage tasks read
// that delay, so the launch has to run before them. Damage to an enemy is passed on at once
// together with the delay, while damage to an item is held back by a task that stays running until
// the time is up.
class LaunchAttackProjectile final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetEnemy", _targetEnemy);
        read("targetItemField", _targetItemField);
        read("projectileSpeed", _projectileSpeed);
        read("damageDeliveredDelay", _damageDeliveredDelay);
    }
    Outcome Begin(Cat& cat) const override {
        std::optional<Vec2> target;
        // An enemy that is found wins; the cell counts only when the id leads to none.
        if (const Enemy* enemy = cat.agents.enemies.Find(_targetEnemy.Get(cat.variables)))
            target = enemy->Place();
        else if (const CellCoords* cell = _targetItemField.Find(cat.variables))
            target = MiddleOf(*cell);
        if (!target) return Outcome::Failure;
        cat.Face(*target);
        // Dividing by UNITS_PER_CELL gives cells per unit of time. At 4 cells, a target 2 cells
        // away has a flight of 0.5 and a delay of 0.75.
        const float speed = _projectileSpeed * cat.agents.CatSpeed() / UNITS_PER_CELL;
        const float flight = Distance(cat.Place(), *target) / speed;
        _damageDeliveredDelay.Set(cat.variables, flight * 1.5f);
        cat.Shot(*target, flight);
        return Outcome::Success;
    }

private:
    Variable<std::int64_t> _targetEnemy;
    Variable<CellCoords> _targetItemField;
    Variable<float> _damageDeliveredDelay;
    float _projectileSpeed = 400;
};

class GiveDamageToEnemy final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetEnemy", _targetEnemy);
        read("damageDeliveredDelay", _damageDeliveredDelay);
    }
    Outcome Begin(Cat& cat) const override {
        Enemy* enemy = cat.agents.enemies.Find(_targetEnemy.Get(cat.variables));
        if (!enemy) return Outcome::Failure;
        // The enemy gets the delay along with the damage, so this task ends at once.
        enemy->TakeDamage(cat.data.Damage, _damageDeliveredDelay.Get(cat.variables));
        return Outcome::Success;
    }

private:
    Variable<std::int64_t> _targetEnemy;
    Variable<float> _damageDeliveredDelay;
};

// When the ball arrives.
class GiveDamageToItem final : public TaskOf<Cat> {
public:
    void Read(TaskSettings& read) override {
        read("targetItemField", _targetItemField);
        read("damageDeliveredDelay", _damageDeliveredDelay);
    }
    Outcome Begin(Cat& cat) const override {
        const BoardItem* item = cat.agents.world.board.ItemAt(_targetItemField.Get(cat.variables, {-1, -1}));
        if (!item) return Outcome::Failure;
        // Begin and Continue are const, so what must last between them is kept in the cat's run,
        // not in the task.
        cat.run.item = item->Id;
        cat.run.duration = _damageDeliveredDelay.Get(cat.variables);
        return Outcome::Running;
    }
    Outcome Continue(Cat& cat, float) const override {
        if (cat.run.elapsed < cat.run.duration) return Outcome::Running;
        World& world = cat.agents.world;
        const ItemId id = cat.run.item;
        // The item may have left the board during the wait, so it is looked up again by its id.
        if (!world.board.Find(id)) return Outcome::Failure;
        if (world.items.TakeDamage(id, cat.data.Damage) <= 0)
            world.board.Remove(id, ItemRemoveSource::DESTROYBYCAT); // unless it broke into something
        return Outcome::Success;
    }

private:
    Variable<CellCoords> _targetItemField;
    Variable<float> _damageDeliveredDelay;
};

class WaitForNextAttack final : public TaskOf<Cat> {
    Outcome Begin(Cat& cat) const override {
        // A CatSpeed of 2 halves the pause to 0.5.
        cat.run.duration = 1 / cat.agents.CatSpeed();
        return Outcome::Running;
    }
    Outcome Continue(Cat& cat, float) const override {
        return cat.run.elapsed >= cat.run.duration ? Outcome::Success : Outcome::Running;
    }
};

} // namespace

TaskKinds CatAttackTasks() {
    return {{"LaunchAttackProjectile", MakeTask<LaunchAttackProjectile>},
            {"GiveDamageToEnemy", MakeTask<GiveDamageToEnemy>},
            {"GiveDamageToItem", MakeTask<GiveDamageToItem>},
            {"WaitForNextAttack", MakeTask<WaitForNextAttack>}};
}

} // namespace Purrfold
