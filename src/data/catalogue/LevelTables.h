// What a new board of a level begins with and what flies in later. Read anew at each call; the level keeps
// it.
#pragma once

#include "data/catalogue/LevelData.h"

namespace Purrfold {

std::vector<CatSpawnData> LoadCatSpawns(const std::string& level);
std::vector<EnemySpawnData> LoadEnemySpawns(const std::string& level);
std::vector<AutoAddData> LoadAutoAdds(const std::string& level); // the table may be missing

// What must stand on its own cell at home.
struct CampItem {
    std::string name;
    CellCoords cell;
    std::string counter; // of the player, which is 0 while the camp lacks the item
};
std::vector<CampItem> LoadCampItems();

} // namespace Purrfold
