// Every enemy, and the cat power that each cat-power level asks for.
#pragma once

#include "data/catalogue/CatData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

#include <map>
#include <utility>

namespace Purrfold {

class EnemiesLoader : public CatalogueLoader<EnemiesLoader> {
public:
    EnemiesLoader();
    const EnemyData* Get(std::string_view name) const { return _enemies.Find(name); }
    const std::vector<EnemyData*>& GetAll() const { return _enemies.InOrder(); }

private:
    NameMap<EnemyData> _enemies;
};

class CatPowerLoader : public CatalogueLoader<CatPowerLoader> {
public:
    CatPowerLoader();

    // The level that this much cat power has reached; beyond the last threshold, the last level.
    int CalcLevel(int playerCatPower) const;
    // -1 for a level that does not exist.
    int CatPowerForLevel(int catPowerLevel) const;
    bool NeedIncreaseLevel(int catPower, int catPowerLevel) const;

private:
    std::vector<std::pair<int, int>> _levels; // threshold, level
    std::map<int, int> _catPowerByLevel;
};

} // namespace Purrfold
