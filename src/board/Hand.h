// The player's hand: lifts an item, shows what a drop would do, and drops it.
//
// A lifted item keeps its cell until it is dropped, so a game that ends in mid-drag has lost nothing.
#pragma once

#include "board/BoardEvents.h"

#include <string>
#include <vector>

namespace Purrfold {

class World;

// What a drop on a cell would do. Nothing of it is drawn yet: where chance decides, it shows the likely.
struct DropPreview {
    CellCoords cell;
    Refusal refusal = Refusal::None; // none: the frame is green
    std::vector<ItemId> merging;     // the held item first; empty when nothing merges
    struct Landing {
        std::string name; // empty for a reward or a cat
        CellCoords cell;
    };
    std::vector<Landing> results;
    struct Push {
        ItemId item;
        CellCoords to;
        bool intoBubble;
    };
    std::vector<Push> pushed;
};

class Hand {
public:
    explicit Hand(World& world) : _world(world) {}

    ItemId Held() const; // none when the item was destroyed meanwhile
    bool IsDragging() const { return Held() != ItemId::None; }

    Refusal Lift(ItemId item);
    // Cheap enough for every frame: worked out anew only over another cell or on a changed board.
    const DropPreview& Over(CellCoords cell);
    // The held item's top left cell comes to lie here. A refused drop sends it back.
    Refusal Drop(CellCoords cell);
    void PutBack();

private:
    World& _world;
    ItemId _held = ItemId::None;
    DropPreview _preview;
    std::int64_t _previewRevision = -1;
};

} // namespace Purrfold
