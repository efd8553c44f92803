// Every season pass.
#pragma once

#include "data/catalogue/EventData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

class SeasonsLoader : public CatalogueLoader<SeasonsLoader> {
public:
    SeasonsLoader();
    const SeasonData* Get(std::string_view name) const { return _seasons.Find(name); }
    const std::vector<SeasonData*>& GetAll() const { return _seasons.InOrder(); }
    // The first that runs and only waits for the player's cat power.
    const SeasonData* GetAnnounced() const;

private:
    NameMap<SeasonData> _seasons;
};

} // namespace Purrfold
