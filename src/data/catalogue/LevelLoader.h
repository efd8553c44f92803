// The levels in the order in which the player meets them. A level's own tables are read when it is first
// asked for.
#pragma once

#include "data/catalogue/LevelData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

class LevelLoader : public CatalogueLoader<LevelLoader> {
public:
    LevelLoader();

    // Throws for a name that has no folder; asking again tries again.
    const LevelData* Get(const std::string& name);

    const std::vector<std::string>& GetAllLevels() const { return _names; }
    // Nothing behind the ends of the list and for names that are not in it.
    std::optional<std::string> GetFirstLevel() const { return GetLevelByIndex(0); }
    std::optional<std::string> GetLevelByIndex(int index) const;
    std::optional<std::string> GetNextLevel(std::string_view name) const;
    int GetLevelIndex(std::string_view name) const; // -1 for a name that is not in the list

private:
    std::vector<std::string> _names;
    std::map<std::string, int, std::less<>> _places;
    NameMap<LevelData> _levels;
};

} // namespace Purrfold
