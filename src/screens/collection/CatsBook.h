// The cats of the board, with the things of their kinds, as the cats' book lists and merges them.
#pragma once

#include "data/catalogue/CollectionItems.h"

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

struct ItemData;
class ShopSlotState;

// A cat or thing on the board, or one that waits in a bubble. It may leave while the book is open: ask
// whether it is still there.
struct CatEntry {
    std::shared_ptr<const CatCollectionItemData> data; // on the board
    const ItemData* bubbled = nullptr;
    std::int64_t id = 0;

    const std::string& Name() const;
    const CollectionTypeData* Type() const;
    int Power() const { return data ? data->Power : 0; }
    bool CanMerge() const;
    bool IsThere() const;
    std::optional<Vec2> Place() const; // in the world; none when it has left
};

// What the board's shop sells of a family; none when it has nothing.
std::shared_ptr<ShopSlotState> OfferOf(const CollectionTypeData* type);

class CatsBook {
public:
    // Looks at the board again. Entries that stay keep their address.
    void Read();
    const std::vector<const CatEntry*>& Entries() const { return _entries; } // in the order of their coming

    // All of that name on the board.
    std::vector<const CatEntry*> Group(const std::string& name) const;
    int TotalPower(const CollectionTypeData* type = nullptr) const; // none: of all types
    bool HasType(const CollectionTypeData* type) const;             // bubbles don't count
    int SeenCats() const { return int(_seen.size()); }              // kinds, since the book was opened
    // Whether something of this type can be merged.
    bool CanMerge(const CollectionTypeData* type) const;
    // The first of the group to merge first, type by type.
    std::vector<const CatEntry*> MergeableTypes() const;

private:
    void ReadHome();
    void Remember(const std::string& cat);
    std::map<std::pair<const void*, int>, CatEntry> _known; // by record, and the how manieth of a bubbled one
    std::vector<const CatEntry*> _entries;
    std::vector<std::string> _seen;
};

// How many of a group merge at once: 5, 3, or none.
int MergeSize(int groupSize, bool prefersFive);

struct CatMerge {
    std::vector<const CatEntry*> taken;
    int results = 0;
};
// What a tap on an entry's button merges; nothing when its group is too small.
CatMerge PlanCatMerge(const CatsBook& book, const CatEntry& tapped);
// All of them or, when one has left or can't become anything, none.
bool MergeEntries(const CatMerge& merge, const CatEntry& tapped);

} // namespace Purrfold
