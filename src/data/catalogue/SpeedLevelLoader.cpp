/*
 * Turns rows into timed plays and level items, on top of RawTableLoader, which looks records up by
 * name. Plays of one level are told apart by a number in the record's name, and both ways of
 * asking by level build that name. Level items hold only the names of their item, chest and vault,
 * and find them in ItemLoader when asked.
 */
#include "data/catalogue/SpeedLevelLoader.h"

#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

SpeedLevelLoader::SpeedLevelLoader()
    : RawTableLoader("Data\\speed_levels", "Speed Levels", "Empty speed level name") {}

const SpeedLevelData* SpeedLevelLoader::Get(const std::string& levelName, int count) const {
    // Finished plays count from 0 and records from 1: after 0 plays of "speed_1" comes
    // "speed_1:1", after 2 comes "speed_1:3".
    return Get(levelName + ":" + std::to_string(count + 1));
}

std::vector<const SpeedLevelData*> SpeedLevelLoader::GetAll(const std::string& levelName) const {
    std::vector<const SpeedLevelData*> plays;
    // The size of the list is the next count to ask for, so numbers must have no gap: with records
    // 1, 2 and 4 the result ends after 2.
    while (const SpeedLevelData* play = Get(levelName, int(plays.size())))
        plays.push_back(play);
    return plays;
}

std::optional<SpeedLevelData> SpeedLevelLoader::Read(const std::string& name, const TableRow& cells) const {
    const RecordReader row(cells);
    // Only the part before the colon names a level; without a colon find gives npos and the whole
    // name is checked.
    ExpectName(NameKind::Level, name.substr(0, name.find(':')));
    SpeedLevelData play;
    // Holds the full record name with its play number, such as "speed_1:2", so it can't be used as
    // it is to look up the level.
    play.LevelName = name;
    play.Timeout = row.Int(1);
    play.Stuff = row.Stuffs(2);
    play.DuplicateCost = row.Money(3);
    play.OvertimeAmount = row.Float(4);
    play.OvertimeBaseCost = row.Money(5);
    play.FreeOvertimeAllowed = row.Bool(6);
    return play;
}

LevelItemLoader::LevelItemLoader()
    : RawTableLoader("Data\\level_items", "Level Items", "Empty level item name") {}

std::optional<LevelItemData> LevelItemLoader::Read(const std::string& name, const TableRow& cells) const {
    const RecordReader row(cells);
    ExpectName(NameKind::Item, name);
    LevelItemData item;
    item.Name = name;
    item.Cost = row.Money(1);
    item.CatPower = row.Int(2);
    item.ChestName = row.OptionalName(3, NameKind::Item, "chest");
    item.VaultName = row.OptionalName(4, NameKind::Item, "vault");
    return item;
}

const ItemData* LevelItemData::GetItem() const {
    return ItemLoader::Instance().Get(Name);
}
const ItemData* LevelItemData::GetChest() const {
    return ItemLoader::Instance().Get(ChestName);
}
const ItemData* LevelItemData::GetVault() const {
    return ItemLoader::Instance().Get(VaultName);
}
int LevelItemData::GetCostSortValue() const {
    return GetOrderValue(Cost);
}

} // namespace Purrfold
