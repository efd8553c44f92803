// The shop slots of each level, and the islands, promotional codes and goods that are handed out beside the
// board.
#pragma once

#include "data/catalogue/ShopData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

class ShopLoader : public CatalogueLoader<ShopLoader> {
public:
    // Reads that level's table; its slots in the order of the file.
    std::vector<const ShopSlotData*> Load(const std::string& levelName);
    // Slots of the same name in two levels are two slots. None for a level that was not read yet.
    const ShopSlotData* Get(std::string_view levelName, std::string_view slotName) const;

private:
    NameMap<NameMap<ShopSlotData>> _levels;
};

class IsleLoader : public CatalogueLoader<IsleLoader> {
public:
    IsleLoader();
    const IsleData* Get(std::string_view storeId) const { return _isles.Find(storeId); }
    const std::vector<IsleData*>& GetAll() const { return _isles.InOrder(); }
    bool ContainsKey(std::string_view storeId) const { return _isles.Contains(storeId); }

private:
    NameMap<IsleData> _isles;
};

class PromoCodesLoader : public CatalogueLoader<PromoCodesLoader> {
public:
    PromoCodesLoader();
    const PromoCodeData* Get(std::string_view code) const { return _codes.Find(code); }
    const std::vector<PromoCodeData*>& GetAll() const { return _codes.InOrder(); }

private:
    NameMap<PromoCodeData> _codes;
};

} // namespace Purrfold
