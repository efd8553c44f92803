/*
 * Keeps one live Enemy for each registered state, together with the counts by name, tag and type,
 * and tells the view and subscribers who comes and goes. New enemies pass through AddEnemy and
 * then Register; saved ones go from Init straight to Register, without signals. A beaten one goes
 * through Defeat and RemoveEnemy into _gone, where its object lasts until Update has given the
 * others their turn, so an enemy may be removed during its own.
 */
#include "agents/WorldEnemies.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/LevelData.h"

namespace Purrfold {

WorldEnemies* WorldEnemies::Find() {
    WorldAgents* agents = WorldAgents::Find();
    return agents ? &agents->enemies : nullptr;
}

void WorldEnemies::Init() {
    // Copied out first, so that removing a state below cannot upset the walk over the level's own
    // map.
    std::vector<std::shared_ptr<EnemyState>> saved;
    for (const auto& [id, enemy] : _agents.world.levelState.Enemies)
        saved.push_back(enemy);
    for (const auto& enemy : saved) {
        if (!enemy->GetProto()) {
            LogError("[WorldEnemies] the catalogue does not know " + enemy->Name);
        } else if (enemy->HealthPower <= 0) { // the game ended while it was being beaten
            GiveDefeatedReward(*enemy);
            enemy->ProceedRemove();
        } else {
            Register(enemy);
        }
    }
    if (_agents.isKnownBoard) return;
    for (const EnemySpawnData& spawn : _agents.world.levelData.EnemySpawns)
        if (const EnemyData* data = EnemiesLoader::Instance().Get(spawn.Name))
            AddEnemy(*data, EnemyStatus::SEARCH_TARGET, _agents.PlaceOf(spawn));
        else
            LogError("Can't find enemy model with name " + spawn.Name);
}

Enemy& WorldEnemies::Register(std::shared_ptr<EnemyState> state) {
    auto enemy = std::make_unique<Enemy>(_agents, std::move(state));
    // A plain pointer back, which stays right as _enemies grows because the objects themselves do
    // not move.
    enemy->state->Script = enemy.get();
    _indexes.Add(enemy->data, *enemy->state);
    return *_enemies.emplace_back(std::move(enemy));
}

std::shared_ptr<EnemyState> WorldEnemies::AddEnemy(const EnemyData& data, EnemyStatus status, Vec2 place) {
    LogInfo("Add enemy at position: " + std::to_string(place.x) + ", " + std::to_string(place.y));
    const Board::Act act(_agents.world.board);
    const auto state = EnemyState::Create(data.Name, status, {place.x, place.y, 0}, data.HealthPower);
    Enemy& enemy = Register(state);
    _agents.world.board.ProgressAim("item", {"enemy_" + data.Name});
    _agents.world.board.ProgressAim("item_tag", {data.Tags});
    EnemyAdded(enemy);
    Trigger(*this, AddProperty, *state);
    return state;
}
std::shared_ptr<EnemyState> WorldEnemies::AddEnemyAtCell(const EnemyData& data, CellCoords cell) {
    constexpr float jitter = 30;
    return AddEnemy(data, EnemyStatus::SEARCH_TARGET, _agents.cats.GetCellPosition(cell, jitter));
}
std::shared_ptr<EnemyState> WorldEnemies::AddEnemyAtRandomPosition(const EnemyData& data) {
    return AddEnemy(data, EnemyStatus::SEARCH_TARGET, _agents.cats.GetRandomPosition());
}

std::shared_ptr<EnemyState> WorldEnemies::AddInheritedEnemy(const EnemyData& data, const EnemyState& old) {
    // Only status and place carry over: AddEnemy makes a new state with the full HealthPower of
    // the new data.
    return AddEnemy(data, old.Status, {old.Position.X, old.Position.Y});
}

void WorldEnemies::RemoveEnemy(EnemyState& removed) {
    const auto found = std::ranges::find(_enemies, removed.ID, &Enemy::Id);
    if (found == _enemies.end()) return removed.ProceedRemove();
    const Board::Act act(_agents.world.board);
    Enemy& enemy = **found;
    const auto state = enemy.state;
    // The view hears of it while it is still listed and counted, subscribers of RemoveProperty
    // only after both are undone.
    EnemyRemoved(enemy);
    _gone.push_back(std::move(*found));
    _enemies.erase(found);
    _indexes.Remove(*state);
    state->ProceedRemove();
    Trigger(*this, RemoveProperty, *state);
}

void WorldEnemies::Defeat(Enemy& enemy) {
    const Board::Act act(_agents.world.board);
    const auto state = enemy.state;
    RemoveEnemy(*state); // first: no save may owe the reward twice
    GiveDefeatedReward(*state);
}

// The catalogue must know the enemy, which Init checks for saved ones. Floor rounds down on both
// sides of zero: a place of (2.7, -0.3) lies in cell (2, -1).
void WorldEnemies::GiveDefeatedReward(const EnemyState& enemy) {
    if (const RewardData* reward = enemy.GetProto()->DefeatedReward)
        WorldRewards::Instance().GiveAndForget(
            {reward}, RewardSource::ENEMY_DEAD, nullptr,
            NearCell({int(std::floor(enemy.Position.X)), int(std::floor(enemy.Position.Y))}));
}

Enemy* WorldEnemies::Find(std::int64_t id) const {
    const auto found = std::ranges::find(_enemies, id, &Enemy::Id);
    return found == _enemies.end() ? nullptr : found->get();
}

// The range shrinks to the best distance so far: with a range of 5 and enemies at 4, 3 and 3, the
// second wins, as the third is no longer closer.
Enemy* WorldEnemies::CollectEnemyNearestInRange(Vec2 place, float range) const {
    Enemy* nearest = nullptr;
    for (const auto& enemy : _enemies)
        if (const float distance = Distance(enemy->Place(), place); distance < range && !enemy->IsDead()) {
            nearest = enemy.get();
            range = distance;
        }
    return nearest;
}

void WorldEnemies::Update(float seconds) {
    // Counted by index because a turn may add or remove enemies, which would break iterators; one
    // added now still lives in this update.
    for (std::size_t i = 0; i < _enemies.size(); ++i)
        Guard("WorldEnemies", [&, &enemy = *_enemies[i]] { enemy.Live(seconds); });
    _gone.clear();
}

} // namespace Purrfold
