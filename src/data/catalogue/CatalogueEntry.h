// What items, cats, shop goods and automerger views have in common: all that the shop and the collection book
// see of them.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/catalogue/Rarity.h"

#include <string>
#include <vector>

namespace Purrfold {

struct ComboResultData;

// A group of the collection book; every item and cat is of one.
struct CollectionTypeData {
    std::string Name, Label, Description;
    SpriteHolder Image;
    bool InCollection = false; // has a page of its own
    std::shared_ptr<const ComboResultData> ComboResult;
};

struct CatalogueEntry {
    virtual ~CatalogueEntry() = default;

    std::string Name, Label, Description; // label and description are translation keys
    const CollectionTypeData* Type = nullptr;
    std::vector<std::string> Tags;
    int Level = 0;
    Purrfold::Rarity Rarity = Purrfold::Rarity::NONE;
    int CatPower = 0;
    StuffPointer AsStuff; // one of it, as a reward
    MoneyList UnlockReward;

    virtual std::string GetTypeName() const { return Type ? Type->Name : ""; }
    // Whether the player has met it.
    virtual bool IsKnown() const;

protected:
    CatalogueEntry() = default;
    CatalogueEntry(const CatalogueEntry&) = default;
    CatalogueEntry& operator=(const CatalogueEntry&) = default;
};
using IShopItemData = CatalogueEntry;
using ICollectionItemData = CatalogueEntry;

// What items and cats share beyond that.
struct CatItemData : CatalogueEntry {
    MergeResultPointer MergeResult, MergeBonusResult;
    bool Sellable = false, SellConfirm = false;
    MoneyList SellCost;

    // The name of its object template.
    virtual std::string GetTemplate() const = 0;
};

} // namespace Purrfold
