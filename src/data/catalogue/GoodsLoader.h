// Shop goods that are neither items nor cats, and the nicknames that cats are given.
#pragma once

#include "data/catalogue/CatalogueEntry.h"
#include "data/tables/CatalogueLoader.h"

#include <set>

namespace Purrfold {

struct GoodsData final : StuffWrappedData {
    SpriteHolder Image;
    std::string Title, Description;
    Color TitleColor, DescColor;

    // What the shop sees of it; its type is its own, with its title and picture.
    const IShopItemData& AsShopItem() const { return *_shopItem; }

private:
    friend class GoodsLoader;
    struct ShopItem final : CatalogueEntry {
        CollectionTypeData ownType;
    };
    std::shared_ptr<const ShopItem> _shopItem;
};

class GoodsLoader : public CatalogueLoader<GoodsLoader> {
public:
    GoodsLoader();
    const GoodsData* Get(std::string_view name) const { return _goods.Find(name); }
    const std::vector<GoodsData*>& GetAll() const { return _goods.InOrder(); }

private:
    NameMap<GoodsData> _goods;
};

class NamesLoader : public CatalogueLoader<NamesLoader> {
public:
    NamesLoader();
    // A random nickname that is not excluded; none when all are.
    std::optional<std::string> ChooseName(const std::set<std::string>& excludeNames) const;

private:
    std::set<std::string> _names;
};

} // namespace Purrfold
