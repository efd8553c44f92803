// What a drop does, worked out before anything is done: the preview shows the very plan that the drop carries
// out.
#pragma once

#include "board/Board.h"

#include <optional>

namespace Purrfold {

// Three alike make one, or five make two: the least that merges.
enum class MergeMinimum { Three = 3, Five = 5 };

struct MergeRules {
    MergeMinimum minimum = MergeMinimum::Three;
    bool onlyOnto = false;  // only a drop onto a like item merges, none beside it
    bool noMerging = false; // only finds a place
};

struct DropPlan {
    Refusal refusal = Refusal::None;
    std::vector<ItemId> merging; // the dropped item first; empty when nothing merges
    // First the dropped item, then those that make room for it; nobody moves for a merge onto a like item.
    std::vector<Board::Relocation> moves;
    std::vector<ItemId> intoBubbles; // pushed aside, and no room for them
};

// Whether the item may be dropped with its top left cell here.
Refusal CheckDropArea(const Board& board, const BoardItem& item, CellCoords at);
DropPlan PlanDrop(const Board& board, const BoardItem& item, CellCoords at, MergeRules rules);
// An item that merges where it stands, as links of a chain do; empty when it does not.
std::vector<ItemId> PlanMerge(const Board& board, const BoardItem& item, MergeMinimum minimum);

// Not symmetric: the asking item must have something to become.
bool AreAlike(const BoardItem& asking, const BoardItem& other);

// The board as it will look when some items have moved or gone.
class BoardLayout {
public:
    explicit BoardLayout(const Board& board)
        : _board(board) {}

    void Take(const BoardItem& item) { Change(item, std::nullopt); }
    void Put(const BoardItem& item, CellCoords cell) { Change(item, cell); }

    const BoardItem* ItemAt(CellCoords cell) const;
    CellCoords CellOf(const BoardItem& item) const;
    bool IsEmpty(CellCoords cell) const; // alive and free

private:
    struct Changed {
        const BoardItem* item;
        std::optional<CellCoords> cell;
    };
    void Change(const BoardItem& item, std::optional<CellCoords> cell);
    const Changed* Find(const BoardItem& item) const;

    const Board& _board;
    std::vector<Changed> _changed;
};

// All like items that touch side by side, found from `item`, which comes first; then the one below it, if
// any.
std::vector<const BoardItem*> FindLikeItems(const Board& board, const BoardLayout& layout,
                                            const BoardItem& item, const BoardItem* below = nullptr);

} // namespace Purrfold
