// Every kind of board item, with the types that group them in the collection book and in the shop. Making it
// also fills the cat catalogue, because cats are of the same collection types.
#pragma once

#include "data/catalogue/ItemData.h"
#include "data/catalogue/ShopData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

#include <set>

namespace Purrfold {

class RecordReader;

class ItemLoader : public CatalogueLoader<ItemLoader> {
public:
    ItemLoader();

    const ItemData* Get(std::string_view name) const { return _items.Find(name); }
    const std::vector<ItemData*>& GetAll() const { return _items.InOrder(); }
    // The items that carry any of these tags, each once.
    std::vector<const ItemData*> GetTags(const std::vector<std::string>& names) const;
    bool IsWonder(std::string_view itemName) const { return _wonders.contains(itemName); }

    const CollectionTypeData* GetType(std::string_view name) const { return _types.Find(name); }
    // Types with a page in the collection book, and the items shown there.
    const std::vector<const CollectionTypeData*>& GetCollectionTypes() const { return _collectionTypes; }
    const std::vector<const ItemData*>& GetCollectionItems(const CollectionTypeData& type) const;

    const ShopItemTypeData* GetShopType(std::string_view name) const { return _shopTypes.Find(name); }
    const ShopItemTypeData* GetShopSlotData(std::string_view name) const { return GetShopType(name); }

private:
    void LoadType(const RecordReader& row);
    void LoadShopType(const RecordReader& row);
    void LoadItem(const RecordReader& row);

    NameMap<ItemData> _items;
    NameMap<CollectionTypeData> _types;
    NameMap<ShopItemTypeData> _shopTypes;
    std::map<std::string, std::vector<const ItemData*>, std::less<>> _byTag;
    std::vector<const CollectionTypeData*> _collectionTypes;
    std::map<const CollectionTypeData*, std::vector<const ItemData*>> _collectionItems;
    std::set<std::string, std::less<>> _wonders;
};

} // namespace Purrfold
