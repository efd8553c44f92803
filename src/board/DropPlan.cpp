/*
 * Works out a drop on paper: whether the area takes the item, whether it merges, and who must
 * move. BoardLayout lays the planned moves over the unchanged board, and both the search for like
 * items and the search for free places read through it. PlanDrop first tries to merge with the
 * item under the drop; failing that, it makes room and looks for like items around the new place.
 * The board itself is only read, so a plan may be made and thrown away freely.
 */
#include "board/DropPlan.h"

#include "board/CellSearch.h"
#include "data/catalogue/ItemLoader.h"

namespace Purrfold {

// ---- The layout

const BoardLayout::Changed* BoardLayout::Find(const BoardItem& item) const {
    const auto found = std::ranges::find(_changed, &item, &Changed::item);
    return found == _changed.end() ? nullptr : &*found;
}
// One entry for each item, known by its address: a later change replaces the earlier one, so an
// item that was taken can be put down again.
void BoardLayout::Change(const BoardItem& item, std::optional<CellCoords> cell) {
    if (const Changed* known = Find(item))
        const_cast<Changed*>(known)->cell = cell;
    else
        _changed.push_back({&item, cell});
}
// For an item that was taken and not put back, this is still its cell on the board.
CellCoords BoardLayout::CellOf(const BoardItem& item) const {
    const Changed* known = Find(item);
    return known && known->cell ? *known->cell : item.Cell;
}
const BoardItem* BoardLayout::ItemAt(CellCoords cell) const {
    // Changed items go before the board, and cover their whole area: one of 2 by 1 put at (3,2) is
    // found at (3,2) and (4,2). The board's own answer counts only for an item that hasn't
    // changed.
    for (const auto& [item, at] : _changed)
        if (at && cell.X >= at->X && cell.Y >= at->Y && cell.X < at->X + item->Width() &&
            cell.Y < at->Y + item->Height())
            return item;
    const BoardItem* item = _board.ItemAt(cell);
    return item && Find(*item) ? nullptr : item;
}
bool BoardLayout::IsEmpty(CellCoords cell) const {
    const BoardItem* item = _board.ItemAt(cell);
    // The board is asked with the id of its own occupant, as whether that one still stands here is
    // for the layout to say. So a cell whose item has been pushed away can count as empty.
    return _board.IsEmpty(cell, item ? item->Id : ItemId::None) && !ItemAt(cell);
}

// ---- Like items

bool AreAlike(const BoardItem& asking, const BoardItem& other) {
    if (!asking.Data->MergeResult) return false;
    // Empty merge groups don't match each other; without that check all items lacking a group
    // would be alike.
    return asking.Data == other.Data ||
           (!other.Data->MergeGroup.empty() && other.Data->MergeGroup == asking.Data->MergeGroup);
}

namespace {

class LikeItemSearch {
public:
    LikeItemSearch(const Board& board, const BoardLayout& layout)
        : _board(board)
        , _layout(layout) {
        _seen.resize(std::size_t(board.ColumnCount()) * std::size_t(board.RowCount()));
    }

    std::vector<const BoardItem*> Run(const BoardItem& item, const BoardItem* below) {
        Add(item);
        // In the layout the dropped item hides the one below it, so the search around would miss
        // that one; it is added by hand.
        if (below && Add(*below)) SearchAround(*below);
        SearchAround(item);
        return std::move(_found);
    }

private:
    bool Add(const BoardItem& item) {
        // A proxy of the vector's bit, not a copy: setting it below marks the item as seen. With 8
        // rows, the cell (2,3) has index 2 * 8 + 3 = 19.
        auto seen = _seen[std::size_t(item.Cell.X * _board.RowCount() + item.Cell.Y)];
        if (seen) return false;
        seen = true;
        _found.push_back(&item);
        return true;
    }
    // Depth first; as deep as there are like items in a row.
    void SearchAround(const BoardItem& item) {
        ForNearestCells(_board, _layout.CellOf(item), {item.Width(), item.Height()}, [&](CellCoords cell) {
            const BoardItem* other = _layout.ItemAt(cell);
            if (!other || !other->CanInteract() || !_board.At(cell).IsRevealed() || !AreAlike(item, *other))
                return;
            // The neighbour goes on asking with its own data. Add turns away those already found,
            // which ends the recursion and keeps a wide item from counting twice.
            if (Add(*other)) SearchAround(*other);
        });
    }

    const Board& _board;
    const BoardLayout& _layout;
    std::vector<bool> _seen; // by the cell where each stands now
    std::vector<const BoardItem*> _found;
};

std::vector<ItemId> Enough(const std::vector<const BoardItem*>& like, MergeMinimum minimum) {
    std::vector<ItemId> items;
    // All or none: with a minimum of three, 2 like items give an empty list and 4 give all four.
    if (int(like.size()) >= int(minimum))
        for (const BoardItem* item : like)
            items.push_back(item->Id);
    return items;
}

} // namespace

std::vector<const BoardItem*> FindLikeItems(const Board& board, const BoardLayout& layout,
                                            const BoardItem& item, const BoardItem* below) {
    return LikeItemSearch(board, layout).Run(item, below);
}

// ---- The plan

Refusal CheckDropArea(const Board& board, const BoardItem& item, CellCoords at) {
    Refusal refusal = Refusal::NoPlace;
    const bool fits = board.CheckArea(at, {item.Width(), item.Height()}, [&](CellCoords cell) {
        if (!board.IsActive(cell)) return false;
        // A cell that waits for a key takes that item alone, and says WrongKey rather than NoPlace
        // to others.
        if (const std::string& key = board.At(cell).KeyItem(); !key.empty()) {
            if (key != item.Name()) refusal = Refusal::WrongKey;
            return key == item.Name();
        }
        const BoardItem* other = board.ItemAt(cell);
        // The item may overlap its own old place; others must be movable, since MakeRoom will push
        // them.
        return !other || other == &item ||
               (other->Data->Draggable && other->CanInteract() && board.IsAwake(*other));
    });
    return fits ? Refusal::None : refusal;
}

namespace {

// Puts the item there and pushes the others to the nearest place where they fit, the largest first.
void MakeRoom(const Board& board, BoardLayout& layout, const BoardItem& item, CellCoords at, DropPlan& plan) {
    std::vector<const BoardItem*> inTheWay;
    // Used only to visit the cells: it answers true throughout so that the walk isn't cut short.
    board.CheckArea(at, {item.Width(), item.Height()}, [&](CellCoords cell) {
        const BoardItem* other = board.ItemAt(cell);
        if (other && other != &item && std::ranges::find(inTheWay, other) == inTheWay.end())
            inTheWay.push_back(other);
        return true;
    });
    std::ranges::stable_sort(inTheWay, std::greater(),
                             [](const BoardItem* other) { return other->Data->Size; });

    layout.Put(item, at);
    plan.moves.push_back({item.Id, at});
    // All are lifted before the first is put down, so the ground they leave is open to each of
    // them.
    for (const BoardItem* other : inTheWay)
        layout.Take(*other);
    for (const BoardItem* other : inTheWay) {
        const CellSize size{other->Width(), other->Height()};
        const auto places = CollectNearestCells(board, at, 1, SEARCH_RANGE, [&](CellCoords place) {
            return board.CheckArea(place, size, [&](CellCoords cell) { return layout.IsEmpty(cell); });
        });
        if (places.empty()) {
            // It stays taken in the layout, and so can't join a merge there.
            plan.intoBubbles.push_back(other->Id);
        } else {
            layout.Put(*other, places[0]);
            plan.moves.push_back({other->Id, places[0]});
        }
    }
}

} // namespace

DropPlan PlanDrop(const Board& board, const BoardItem& item, CellCoords at, MergeRules rules) {
    DropPlan plan;
    plan.refusal = CheckDropArea(board, item, at);
    if (plan.refusal != Refusal::None) return plan;

    BoardLayout layout(board);
    const BoardItem* target = board.ItemAt(at);
    const bool isOnto = target && target != &item;
    if (isOnto && !rules.noMerging && AreAlike(*target, item)) {
        // A layout of its own, so that a merge that fails leaves nothing behind in the one used
        // for making room.
        BoardLayout overlapping(board);
        overlapping.Put(item, at);
        plan.merging = Enough(FindLikeItems(board, overlapping, item, target), rules.minimum);
        if (!plan.merging.empty()) return plan;
    }
    MakeRoom(board, layout, item, at, plan);
    if (!rules.noMerging && !rules.onlyOnto)
        plan.merging = Enough(FindLikeItems(board, layout, item), rules.minimum);
    return plan;
}

std::vector<ItemId> PlanMerge(const Board& board, const BoardItem& item, MergeMinimum minimum) {
    // The temporary layout lasts until the whole expression is done, and so outlives the search
    // that refers to it.
    return Enough(FindLikeItems(board, BoardLayout(board), item), minimum);
}

} // namespace Purrfold
