/*
 * Builds the sprite names for each kind of ground from terrains.json, and reads from a second
 * table how dead land looks on each grid. A terrain gets one set of names for living land and one
 * for dead land, both made from its group. Names are put together here and not loaded as pictures,
 * though each is passed on to be checked as a sprite.
 */
#include "data/catalogue/TerrainLoader.h"

#include "data/DataReport.h"
#include "data/catalogue/RecordReader.h"
#include "data/tables/FileLoader.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

TerrainLoader::TerrainLoader() {
    DiedLandLoader::Instance(); // a board without it isn't opened: the first tap on grey land would need it
    const auto document = nlohmann::json::parse(FileLoader::Load("Data\\terrains", "json"));
    for (const auto& entry : document.at("data")) {
        // A missing "prefab" gives an empty group: the terrain is still stored, with empty
        // templates. "data" and "textID" are required, and at() throws without them.
        TerrainData terrain{entry.value("prefab", ""), {}, {}};
        if (!terrain.Group.empty()) {
            terrain.Templates = LoadTemplates(terrain.Group);
            // For group "grass" the dead set starts with "grass_dead_Top", next to "grass_Top" of
            // the living one.
            terrain.DeadTemplates = LoadTemplates(terrain.Group + "_dead", HasBorders::No);
        }
        _terrains.Set(entry.at("textID").get<std::string>(), std::move(terrain));
    }
}

TerrainTemplates TerrainLoader::LoadTemplates(const std::string& group, HasBorders hasBorders) {
    TerrainTemplates parts;
    parts.top = LoadTemplate(group, "Top");
    parts.right = LoadTemplate(group, "Right");
    parts.bottom = LoadTemplate(group, "Bottom");
    parts.left = LoadTemplate(group, "Left");
    parts.wall = LoadTemplate(group, "Wall");
    parts.planeEven = LoadTemplate(group, "PlaneEven");
    parts.planeOdd = LoadTemplate(group, "PlaneOdd");
    // The seven parts above are common to both sets; the four borders stay empty for dead land, so
    // no sprites are expected for them.
    if (hasBorders == HasBorders::No) return parts;
    parts.topBorder = LoadTemplate(group, "TopBorder");
    parts.rightBorder = LoadTemplate(group, "RightBorder");
    parts.bottomBorder = LoadTemplate(group, "BottomBorder");
    parts.leftBorder = LoadTemplate(group, "LeftBorder");
    return parts;
}

std::string TerrainLoader::LoadTemplate(const std::string& group, const std::string& part) {
    // The part names are half of the sprite's name, so a change of spelling above needs the same
    // change in the art.
    const std::string sprite = group + "_" + part;
    ExpectName(NameKind::Sprite, sprite, "terrains.json: picture");
    return sprite;
}

DiedLandLoader::DiedLandLoader() {
    ReadTable("died_lands", [this](const RecordReader& row) {
        DiedLandData grade;
        grade.GridName = row.Text(0);
        if (grade.GridName.empty()) {
            ReportFault("Empty died land name");
            return;
        }
        // Checked before Set, so a second row can't take the place of the first grade unnoticed.
        if (_grades.Contains(grade.GridName)) throw std::runtime_error(grade.GridName + " stands here twice");
        grade.DeadLevel = row.Int(1);
        grade.DeadSaturation = row.Float(2);
        grade.DeadTerrainBrightness = row.Float(3);
        grade.DeadItemBrightness = row.Float(4);
        grade.DeadColor = row.Color(5);
        grade.DeadHP = row.Int(6);
        grade.DeadRewardPoints = row.Int(7);
        _grades.Set(grade.GridName, grade);
    });
}

} // namespace Purrfold
