// The enemies of the board in play.
#pragma once

#include "agents/Enemy.h"
#include "agents/UnitIndex.h"

namespace Purrfold {

class WorldEnemies final : public ISubscription {
public:
    static constexpr PropertyName AddProperty{"add"}, RemoveProperty{"remove"}; // told with the state

    explicit WorldEnemies(WorldAgents& agents)
        : _agents(agents) {}
    static WorldEnemies* Find(); // of the board in play; may be none
    void Init();
    void Update(float seconds);

    std::shared_ptr<EnemyState> AddEnemy(const EnemyData& data, EnemyStatus status, Vec2 place);
    std::shared_ptr<EnemyState> AddEnemyAtCell(const EnemyData& data, CellCoords cell);
    std::shared_ptr<EnemyState> AddEnemyAtRandomPosition(const EnemyData& data);
    std::shared_ptr<EnemyState> AddInheritedEnemy(const EnemyData& data, const EnemyState& old);
    void RemoveEnemy(EnemyState& enemy); // the quests count it as beaten
    void Defeat(Enemy& enemy);           // the same, with what it leaves behind

    const std::vector<std::unique_ptr<Enemy>>& All() const { return _enemies; }
    Enemy* Find(std::int64_t id) const;
    // Closer than the range, in cells.
    Enemy* CollectEnemyNearestInRange(Vec2 place, float range) const;
    int GetCountByName(std::string_view name) const { return _indexes.byName.GetCount(name); }
    int GetCountByTag(std::string_view tag) const { return _indexes.byTag.GetCount(tag); }
    int GetCountByType(std::string_view type) const { return _indexes.byType.GetCount(type); }

    // For the view.
    Signal<Enemy&> EnemyAdded, EnemyRemoved;

private:
    Enemy& Register(std::shared_ptr<EnemyState> state);
    void GiveDefeatedReward(const EnemyState& enemy);

    WorldAgents& _agents;
    std::vector<std::unique_ptr<Enemy>> _enemies;
    std::vector<std::unique_ptr<Enemy>> _gone; // until the present update is over
    UnitIndexes<EnemyState> _indexes;
};

} // namespace Purrfold
