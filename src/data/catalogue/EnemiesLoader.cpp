/*
 * Loads the enemies and, separately, the table that ties cat power to levels. The cat-power rows
 * are kept twice: in table order to find the level of a given power, and by level to find the
 * threshold of a given level.
 */
#include "data/catalogue/EnemiesLoader.h"

#include "data/catalogue/RecordReader.h"
#include "data/formats/StuffKinds.h"

namespace Purrfold {

namespace {

EnemyData ReadEnemy(const RecordReader& row) {
    EnemyData enemy;
    enemy.Name = row.String(0);
    enemy.Description = row.OptionalTextKey(1);
    enemy.Level = row.Int(2);
    enemy.Rarity = row.Rarity(3);
    enemy.Tags = row.List(4);
    enemy.DefeatedReward = row.Reward(5);
    enemy.HealthPower = row.Int(6);
    enemy.AttackSpeed = row.Int(7);
    enemy.IdleTimeRange = row.IntRange(8);
    enemy.AttackObjectRange = row.IntRange(9);
    enemy.BreakObjectChance = float(row.Int(10));
    enemy.BreakObjectLevel = row.Int(11);
    enemy.Damage = row.Int(12);
    enemy.KillTileTime = row.IntRange(13);
    enemy.AttackInteractionRange = row.Int(14);
    enemy.MoveSpeedNormal = row.Float(15);
    enemy.MoveSpeedFast = row.Float(16);
    enemy.AsStuff = std::make_shared<StuffEnemy>(enemy.Name, 1);
    return enemy;
}

} // namespace

EnemiesLoader::EnemiesLoader() {
    ReadTable("enemies", [this](const RecordReader& row) {
        EnemyData enemy = ReadEnemy(row);
        // A gap is only reported; the enemy is stored all the same.
        if (enemy.Name.empty() || enemy.Description.empty())
            ReportGap("Missing descriptive parameters of enemy " + enemy.Name);
        _enemies.Set(enemy.Name, enemy);
    });
}

CatPowerLoader::CatPowerLoader() {
    ReadTable("cat_power", [this](const RecordReader& row) {
        const int threshold = row.Int(0), level = row.Int(1);
        _levels.emplace_back(threshold, level);
        _catPowerByLevel[level] = threshold;
    });
}

// Stops at the first threshold above the power and takes the level before it, so the rows must
// rise in threshold and go up one level at a time. With 0, 100 and 250 for levels 1 to 3, a power
// of 120 stops at 250 and gives 2; exactly 100 also gives 2, and 300 gives 3.
int CatPowerLoader::CalcLevel(int playerCatPower) const {
    for (const auto& [threshold, level] : _levels)
        if (threshold > playerCatPower) return level - 1;
    return _levels.empty() ? 0 : _levels.back().second;
}

int CatPowerLoader::CatPowerForLevel(int catPowerLevel) const {
    const auto threshold = _catPowerByLevel.find(catPowerLevel);
    return threshold == _catPowerByLevel.end() ? -1 : threshold->second;
}

// Looks just one level ahead, so after a big gain it may be true again once the level is raised.
// At the last level there is no next threshold and the answer is false.
bool CatPowerLoader::NeedIncreaseLevel(int catPower, int catPowerLevel) const {
    const auto next = _catPowerByLevel.find(catPowerLevel + 1);
    return next != _catPowerByLevel.end() && catPower >= next->second;
}

} // namespace Purrfold
