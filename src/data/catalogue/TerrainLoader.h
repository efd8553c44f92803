// The kinds of ground a board is made of, and how its dead land looks.
#pragma once

#include "data/catalogue/LevelData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

class TerrainLoader : public CatalogueLoader<TerrainLoader> {
public:
    TerrainLoader();
    const TerrainData* Get(std::string_view textId) const { return _terrains.Find(textId); }

private:
    enum class HasBorders { No, Yes }; // dead land grows over nothing
    static TerrainTemplates LoadTemplates(const std::string& group, HasBorders = HasBorders::Yes);
    // The name of the sprite.
    static std::string LoadTemplate(const std::string& group, const std::string& part);

    NameMap<TerrainData> _terrains;
};

class DiedLandLoader : public CatalogueLoader<DiedLandLoader> {
public:
    DiedLandLoader();
    const DiedLandData* Get(std::string_view gridName) const { return _grades.Find(gridName); }

private:
    NameMap<DiedLandData> _grades;
};

} // namespace Purrfold
