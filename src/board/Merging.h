// Merging: finds like items that touch, turns them into fewer and better ones, and lets those merge on.
//
// One drop can cause a chain of merges. Each is complete when it happens; the chain rests between two of them until
// the view says that it is time, and holds nothing that a sudden end of the game could lose.
#pragma once

#include "board/BoardEvents.h"

#include <deque>
#include <map>
#include <vector>

namespace Purrfold {

class Board;
class World;
struct CollectionTypeData;
struct ItemData;

// Three alike make one, or five make two: the least that merges.
enum class MergeMinimum { Three = 3, Five = 5 };

// What goes on after a drop. Everything is copied: the dropped item may be gone.
struct MergeSession {
    MergeId id;
    std::string itemName;
    const CollectionTypeData* type;
    CellCoords at;
    MergeMinimum minimum;
    std::deque<ItemId> waiting; // new items that have not tried to merge yet
    int attempts = 0;
    int merges = 0;
};

// How many of the next level, and how many of the same come back.
struct MergeYield {
    int next, same;
    constexpr bool operator==(const MergeYield&) const = default;
};
constexpr MergeYield YieldOf(int itemCount) {
    const int counted = itemCount % 3 == 2 ? itemCount + 1 : itemCount;
    return {counted / 3, counted % 3};
}

// Not symmetric: the asking item must have something to become.
bool CanMergeWith(const BoardItem& asking, const BoardItem& other);
// All like items that touch side by side, found from `item` as if it stood at `at`; the item itself comes first.
std::vector<const BoardItem*> FindLikeItems(const Board& board, const BoardItem& item, CellCoords at);

class Merging {
public:
    explicit Merging(World& world) : _world(world) {}

    MergeMinimum Minimum() const { return _minimum; }
    void SetMinimum(MergeMinimum minimum) { _minimum = minimum; }

    // The items that a drop of `item` at `at` would merge; empty when it would merge none.
    std::vector<const BoardItem*> WouldMerge(const BoardItem& item, CellCoords at) const;
    // The whole drop: merges, or moves the item and makes room for it. The drop was allowed before.
    void Drop(ItemId item, CellCoords at);
    // Merges what the items are given; automergers call it as well. The first one's cell is where it happens.
    std::vector<ItemId> Merge(const std::vector<ItemId>& items, CellCoords at);

    // The next merge of a chain. Continues by itself when nobody asks for `Patience` seconds.
    void Continue(MergeId merge);
    void FinishAll(); // before the board is saved or left
    bool IsResting() const { return !_sessions.empty(); }

private:
    World& _world;
    MergeMinimum _minimum = MergeMinimum::Three;
    std::map<MergeId, MergeSession> _sessions;
    std::uint32_t _lastMerge = 0;
};

} // namespace Purrfold
