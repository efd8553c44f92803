/*
 * Checks the boards of the level folders against the catalogue. FindLevelFolders gathers the
 * folder names under the resource roots, and CheckBoards loads the grid of each one and hands its
 * cells to CheckCell. Terrains, dead lands and gold clouds are looked up on the spot, while item
 * names go to ExpectName, so ResolveNames has to run after this. Faults go into the current
 * DataReport, which must be there before the first call.
 */
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelLoader.h"
#include "data/catalogue/LevelTables.h"
#include "data/catalogue/PresetsLoader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "data/check/CheckParts.h"
#include "data/tables/CsvLoader.h"
#include "data/tables/CsvTable.h"
#include "engine/files/Resources.h"

#include <algorithm>
#include <filesystem>
#include <set>

namespace Purrfold {

namespace {

// A gold cloud needs two things: a preset of that number, and an isle whose key is the preset's
// StoreID.
void CheckGoldCloud(int presetId) {
    const PresetData* preset = PresetsLoader::Instance().Get(presetId);
    if (!preset) {
        Service<DataReport>().Add("gold cloud of the unknown preset " + std::to_string(presetId));
    } else if (!IsleLoader::Instance().ContainsKey(preset->StoreID)) {
        Service<DataReport>().Add("gold cloud of preset " + std::to_string(presetId) +
                                  " without an isle of its store id " + preset->StoreID);
    }
}

// "terrain-flags-item-amount"; see the board's grid builder for the flags.
void CheckCell(std::string_view text) {
    const auto parts = Split(text, '-');
    // A cell without flags, such as "grass" or "grass-", leaves here, before its terrain is looked
    // up.
    if (IsNothing(text) || parts.size() < 2 || parts[1].empty()) return;
    auto& report = Service<DataReport>();
    const std::string quoted = "\"" + std::string(text) + "\"";
    if (!TerrainLoader::Instance().Get(parts[0])) report.Add("unknown terrain in " + quoted);

    const std::string_view flags = parts[1];
    if (flags.find_first_not_of("adsbcglk0123456789") != flags.npos) report.Add("unknown flag in " + quoted);
    // The records are keyed with the letter, so flag d3 asks for "d3". A bare d gives no number
    // here and is told by the loop below.
    if (const auto count = FlagNumber(flags, 'd');
        count && !DiedLandLoader::Instance().Get("d" + std::to_string(*count)))
        report.Add("dead land d" + std::to_string(*count) + " has no record in died_lands");
    if (const auto preset = FlagNumber(flags, 'g')) CheckGoldCloud(*preset);
    // Without its numbers the board has a hole there.
    const auto has = [flags](char letter) { return flags.find(letter) != flags.npos; };
    const bool hasItem = parts.size() > 2;
    // The letter k needs a number only when the cell has an item part: "grass-k" passes,
    // "grass-k-yarn" does not.
    for (const char letter : std::string_view(hasItem ? "dcglk" : "dcgl"))
        if (has(letter) && !FlagNumber(flags, letter))
            report.Add(std::string("no number behind \"") + letter + "\" in \"" + std::string(flags) + "\"");
    if (hasItem) ExpectName(NameKind::Item, parts[2]);
    // The amount is left alone when the k flag is set, and an empty fourth part is accepted.
    if (parts.size() > 3 && !has('k') && !parts[3].empty() && !LeadingNumber(parts[3]))
        report.Add("\"" + std::string(parts[3]) + "\" is no amount in " + quoted);
}

void CheckGrid(const std::string& level) {
    const CsvTable grid = CsvTable::Load("Data\\Levels\\" + level + "\\grid");
    grid.ForEach([&](const TableRow& row) {
        // A row of the wrong width is told once, and its cells are checked all the same.
        if (row.Size() != grid.Header().size())
            Service<DataReport>().Add("this row is not as wide as the header");
        // Column 0 is not a cell of the board.
        for (std::size_t column = 1; column < row.Size(); ++column)
            CheckCell(row.Text(column));
    });
}

} // namespace

std::vector<std::string> FindLevelFolders() {
    // The set merges a level that lies under several roots and puts the names in order.
    std::set<std::string> levels;
    for (const auto& root : Service<Resources>().Roots()) {
        std::error_code missing;
        // With the error code, a root without this folder gives an empty loop instead of an
        // exception.
        for (const auto& folder : std::filesystem::directory_iterator(root / "Data" / "Levels", missing))
            if (folder.is_directory()) levels.insert(folder.path().filename().string());
    }
    return {levels.begin(), levels.end()};
}

void CheckBoards(const std::vector<std::string>& levels) {
    auto& report = Service<DataReport>();
    for (const auto& name : LevelLoader::Instance().GetAllLevels())
        if (std::ranges::find(levels, name) == levels.end())
            FaultAt("levels", name, "level \"" + name + "\" has no folder");
    for (const auto& level : levels) {
        // Caught per level, so a grid that cannot be loaded does not keep the next ones from being
        // checked.
        try {
            CheckGrid(level);
        } catch (const std::exception& error) {
            report.AddPlaced(error.what());
        }
    }
    // CheckCell asks only for "d" with a number, so this record is asked for here.
    if (!DiedLandLoader::Instance().Get("s")) report.AddPlaced("died_lands.csv: there is no record \"s\"");
    CsvLoader::LoadOldToNewMap("Data\\camp_old_to_new");
    LoadCampItems();
}

} // namespace Purrfold
