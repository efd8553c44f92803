// Plays against the clock, and the items that finishing a level can give.
#pragma once

#include "data/catalogue/LevelData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/RawTableLoader.h"

namespace Purrfold {

// Records are named by level and play: "speed_1:2" is the second play.
class SpeedLevelLoader final : public CatalogueLoader<SpeedLevelLoader>,
                               public RawTableLoader<SpeedLevelData> {
public:
    SpeedLevelLoader();

    using RawTableLoader::Get;
    using RawTableLoader::GetAll;
    // For a level that was played to its end so many times.
    const SpeedLevelData* Get(const std::string& levelName, int count) const;
    std::vector<const SpeedLevelData*> GetAll(const std::string& levelName) const;

protected:
    std::optional<SpeedLevelData> Read(const std::string& name, const TableRow& row) const override;
};

class LevelItemLoader final : public CatalogueLoader<LevelItemLoader>, public RawTableLoader<LevelItemData> {
public:
    LevelItemLoader();

protected:
    std::optional<LevelItemData> Read(const std::string& name, const TableRow& row) const override;
};

} // namespace Purrfold
