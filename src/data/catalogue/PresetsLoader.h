// Every store product that is on sale.
#pragma once

#include "data/catalogue/ShopData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

class PresetsLoader : public CatalogueLoader<PresetsLoader> {
public:
    PresetsLoader();
    const PresetData* Get(int numId) const;
    const PresetData* Get(std::string_view storeId) const { return _byStoreId.Find(storeId); }
    const std::vector<const PresetData*>& GetAll() const { return _all; }

private:
    // This map and _all point into _byStoreId, which owns the records. A number that stands twice
    // leads to the later row.
    std::map<int, const PresetData*> _byId;
    NameMap<PresetData> _byStoreId;
    std::vector<const PresetData*> _all;
};

} // namespace Purrfold
