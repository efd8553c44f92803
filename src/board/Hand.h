// The player's hand: lifts an item, shows what a drop would do, and drops it.
//
// A lifted item keeps its cell until it is dropped, so a game that ends in mid-drag has lost nothing.
#pragma once

#include "board/DropPlan.h"

namespace Purrfold {

class World;

// What a drop on a cell would do. Where chance decides the result, it shows the likeliest.
struct DropPreview {
    CellCoords cell;
    DropPlan plan;
    struct Landing {
        std::string name;
        CellCoords cell;
    };
    std::vector<Landing> results; // of a merge: new items and where they land
};

class Hand {
public:
    explicit Hand(World& world)
        : _world(world) {}

    ItemId Held() const; // none when the item was destroyed meanwhile
    bool IsDragging() const { return Held() != ItemId::None; }

    Refusal CanLift(ItemId item) const;
    Refusal Lift(ItemId item);
    // Where the held item would come to lie: its top left cell. Cheap enough for every frame, because it is
    // worked out anew only over another cell or on a changed board.
    const DropPreview& Over(CellCoords cell);
    // A refused drop sends the item back.
    Refusal Drop(CellCoords cell);
    void PutBack();

private:
    World& _world;
    ItemId _held = ItemId::None;
    DropPreview _preview;
    std::int64_t _previewRevision = -1;
};

DropPreview PreviewDrop(const Board& board, const BoardItem& item, CellCoords at, MergeRules rules);

} // namespace Purrfold
