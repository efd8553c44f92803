// Merging: like items that touch turn into fewer and better ones, and those merge on.
//
// One drop can cause a chain of merges. Each is complete when it happens; the chain rests between two of them
// until the view says that it is time, and holds nothing that a sudden end of the game could lose.
#pragma once

#include "board/DropPlan.h"

#include <deque>
#include <map>

namespace Purrfold {

class World;
struct CollectionTypeData;

// What goes on after a drop. Everything is copied: the dropped item may be gone.
struct MergeSession {
    MergeId Id;
    std::string ItemName;
    const CollectionTypeData* Type;
    CellCoords At;
    MergeMinimum Minimum;
    std::deque<ItemId> Waiting; // new items that have not tried to merge yet
    int Attempts = 0;           // the combo counts every try
    int Merges = 0;
    bool IsByHelper = false;
};

// Items of these tags turn into cats at their end. In the camp they may wait for five alike.
inline const std::vector<std::string> ClewItemsTags{"Clews"};

// Tells the quests of a merge of things or cats. A big one has made more than one.
void CountMerge(Board& board, const std::string& name, const std::vector<std::string>& tags, bool isBig);

// How many of the next level, and how many of the same come back.
struct MergeYield {
    int next, same;
    constexpr bool operator==(const MergeYield&) const = default;
};
constexpr MergeYield YieldOf(int itemCount) {
    const int counted = itemCount % 3 == 2 ? itemCount + 1 : itemCount;
    return {counted / 3, counted % 3};
}

class Merging {
public:
    explicit Merging(World& world)
        : _world(world) {}

    // The rules for a drop of this item, by the player's settings.
    MergeRules RulesFor(const BoardItem& item) const;
    // Moves the item there, merges it when it can, and begins the chain. The drop must be allowed.
    void Drop(ItemId item, CellCoords at);
    // An automerger's one merge of these items into the cell. Gives the new items that found room.
    std::vector<ItemId> Merge(const std::vector<ItemId>& items, CellCoords at);

    void Continue(MergeId merge); // the next link of the chain
    void FinishAll();             // before the board is left or put aside
    bool IsResting() const { return !_sessions.empty(); }

private:
    void Relocate(const DropPlan& plan);
    std::vector<ItemId> Merge(MergeSession& session, const std::vector<ItemId>& items, CellCoords at);
    std::vector<ItemId> PlaceAll(const std::vector<const ItemData*>& items, CellCoords at);
    static void GiveBonuses(const StuffList& bonuses, const ItemState* source, CellCoords at);
    void Report(const MergeSession& session, const ItemData& kind, bool isBig);
    void Advance(MergeSession& session);
    void Finish(const MergeSession& session);

    World& _world;
    std::map<MergeId, MergeSession> _sessions;
    std::uint32_t _lastMerge = 0;
};

} // namespace Purrfold
