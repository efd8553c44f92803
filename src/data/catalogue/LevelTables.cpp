/*
 * Reads the tables that fill a board: cats, enemies, rewards that fly in later, and the items of
 * the camp. Each call builds a new list row by row and keeps nothing, and cats and enemies share
 * one reader. Spawns and flying rewards without a name are reported and left out.
 */
#include "data/catalogue/LevelTables.h"

#include "data/catalogue/RecordReader.h"
#include "data/rewards/RewardLoader.h"
#include "data/tables/FileLoader.h"

namespace Purrfold {

namespace {

// Both callers return this list as their own type, so CatSpawnData and EnemySpawnData must remain
// the same type as SpawnData.
std::vector<SpawnData> LoadSpawns(const std::string& table, NameKind kind, const char* emptyNameError) {
    std::vector<SpawnData> spawns;
    ReadTable(table, [&](const RecordReader& row) {
        if (row.Text(0).empty()) {
            ReportFault(emptyNameError);
        } else {
            spawns.push_back({row.Name(0, kind), row.Float(1), row.Float(2), row.Float(3)});
        }
    });
    return spawns;
}

// Equal ends pass, so 5 and 5 make a fixed value. The check only reports and leaves the numbers as
// they were read.
template <class Number> void CheckOrder(Number min, Number max, const std::string& reward) {
    if (max < min) ReportFault("[AutoAddLoader] " + reward + ": max can't be less than min");
}

AutoAddData ReadAutoAdd(const RecordReader& row, const RewardData& reward) {
    AutoAddData add;
    add.Reward = &reward;
    // Read ahead of column 1, because SpawnDelay falls back on it: with no delay given and 30
    // here, the first wave comes after 30 seconds.
    add.MinInterval = row.Int(2);
    add.SpawnDelay = row.Int(1, add.MinInterval);
    add.MaxInterval = row.Int(3);
    CheckOrder(add.MinInterval, add.MaxInterval, reward.Name);
    add.MinCount = row.Int(4);
    add.MaxCount = row.Int(5);
    CheckOrder(add.MinCount, add.MaxCount, reward.Name);
    add.MinSpeed = row.Int(6);
    add.MaxSpeed = row.Int(7);
    CheckOrder(add.MinSpeed, add.MaxSpeed, reward.Name);
    add.MinDelayWithinOneWave = row.Float(8);
    add.MaxDelayWithinOneWave = row.Float(9);
    CheckOrder(add.MinDelayWithinOneWave, add.MaxDelayWithinOneWave, reward.Name);
    add.Wiggle = row.Bool(10);
    return add;
}

} // namespace

std::vector<CatSpawnData> LoadCatSpawns(const std::string& level) {
    return LoadSpawns("Levels\\" + level + "\\cats", NameKind::Cat, "Empty cat spawn name");
}

std::vector<EnemySpawnData> LoadEnemySpawns(const std::string& level) {
    return LoadSpawns("Levels\\" + level + "\\enemies", NameKind::Enemy, "Empty enemy spawn name");
}

std::vector<AutoAddData> LoadAutoAdds(const std::string& level) {
    std::vector<AutoAddData> adds;
    const std::string table = "Levels\\" + level + "\\autoadds";
    // Exists wants the path with "Data\", while ReadTable takes the name without it. A level
    // without this table simply has no flying rewards.
    if (!FileLoader::Exists("Data\\" + table)) return adds;
    const auto read = [&](const RecordReader& row) {
        const std::string name = row.Text(0);
        if (name.empty()) {
            ReportFault("[AutoAddLoader] Empty reward name");
        } else if (const RewardData* reward = RewardLoader::Instance().Get(name)) {
            adds.push_back(ReadAutoAdd(row, *reward));
        } else {
            ReportFault("[AutoAddLoader] Reward with name " + name + " doesn't exist");
        }
    };
    // This table has no header, so its first line is already a reward.
    ReadTable(table, read, HeaderRow::None);
    return adds;
}

std::vector<CampItem> LoadCampItems() {
    std::vector<CampItem> items;
    ReadTable("camp_items", [&](const RecordReader& row) {
        // The table counts cells from 1 and the board from 0: 3 and 5 become the cell 2, 4.
        items.push_back({row.Name(0, NameKind::Item), {row.Int(1) - 1, row.Int(2) - 1}, row.String(3)});
    });
    return items;
}

} // namespace Purrfold
