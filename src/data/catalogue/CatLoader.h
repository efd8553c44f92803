// Every cat and its way of life. Empty until the item catalogue, whose collection types cats share, fills it.
#pragma once

#include "data/catalogue/CatData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

#include <map>

namespace Purrfold {

class ItemLoader;

class CatLoader : public CatalogueLoader<CatLoader> {
public:
    void LoadTypes(const ItemLoader& items);
    void Load(const ItemLoader& items);

    const CatData* Get(std::string_view name) const { return _cats.Find(name); }
    const std::vector<CatData*>& GetAll() const { return _cats.InOrder(); }

    // The collection types that cats are of, in order of first use, and the cats of each.
    const std::vector<const CollectionTypeData*>& GetCollectionTypes() const { return _collectionTypes; }
    bool IsCatCollectionItem(const CollectionTypeData* type) const { return _byType.contains(type); }
    const std::vector<const CatData*>* GetCatsByType(const CollectionTypeData* type) const;

private:
    NameMap<CatTypeData> _types;
    NameMap<CatData> _cats;
    std::vector<const CollectionTypeData*> _collectionTypes;
    std::map<const CollectionTypeData*, std::vector<const CatData*>> _byType;
};

} // namespace Purrfold
