// What a new board of a level begins with and what flies in later. Read anew at each call; the level keeps
// it.
#pragma once

#include "data/catalogue/LevelData.h"

namespace Purrfold {

std::vector<CatSpawnData> LoadCatSpawns(const std::string& level);
std::vector<EnemySpawnData> LoadEnemySpawns(const std::string& level);
std::vector<AutoAddData> LoadAutoAdds(const std::string& level); // the table may be missing

} // namespace Purrfold
