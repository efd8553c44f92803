/*
 * Lets the player pick up one item, see what a drop would do, and drop it. Lift marks the item as
 * used by the hand, Over works out and caches a preview, and Drop either puts the item back or
 * passes it on to the world's merging. The hand keeps just an id and looks it up in each call,
 * because the item can vanish in mid-drag. A preview changes nothing on the board: it plays the
 * drop on a copied layout and searches that for room.
 */
#include "board/Hand.h"

#include "board/CellSearch.h"
#include "board/MergeResult.h"
#include "board/World.h"
#include "data/catalogue/ItemLoader.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

// ---- The preview

namespace {

// Finds room for what a merge makes, on the board as it will be after the drop.
class RoomAfterMerge {
public:
    RoomAfterMerge(const Board& board, const DropPlan& plan, CellCoords center)
        : _board(board)
        , _layout(board)
        , _isFreed(std::size_t(board.ColumnCount()) * std::size_t(board.RowCount()))
        , _isTaken(_isFreed)
        , _emptyCells(board.Indexes.EmptyFields.Cells())
        , _center(center) {
        // All moves go onto the copy first, so that a cell which one item leaves and another
        // enters is not taken for empty below.
        for (const auto& [id, to] : plan.moves)
            _layout.Put(*board.Find(id), to);
        // In the order in which the board will come to know them: it decides between equally near ones.
        for (const auto& [id, to] : plan.moves) {
            for (const CellCoords cell : board.CellsUnder(*board.Find(id)))
                if (_layout.IsEmpty(cell)) _emptyCells.push_back(cell);
            ForCells(to, *board.Find(id)->Data, [&](CellCoords cell) { std::erase(_emptyCells, cell); });
        }
        std::vector<CellCoords> healed; // dead land below merged items comes to life when they are gone
        for (const ItemId id : plan.merging)
            ForCells(_layout.CellOf(*board.Find(id)), *board.Find(id)->Data, [&](CellCoords cell) {
                // Merged items still lie in the copied layout, so their cells are marked here;
                // Take accepts them by this mark.
                _isFreed[Place(cell)] = true;
                (board.IsActive(cell) ? _emptyCells : healed).push_back(cell);
            });
        _emptyCells.insert(_emptyCells.end(), healed.begin(), healed.end());
    }

    // Places for so many of the kind; fewer when the board is full.
    std::vector<CellCoords> Take(const ItemData& data, int count) {
        // _isTaken outlasts the call, so that a second kind does not land on the first.
        const auto isEmpty = [&](CellCoords cell) {
            return !_isTaken[Place(cell)] && (_isFreed[Place(cell)] || _layout.IsEmpty(cell));
        };
        // Small ones are found in one go; larger ones could overlap.
        const int step = data.Size == 1 ? count : 1;
        std::vector<CellCoords> places;
        // Two items of 2 by 2 take two rounds, the second seeing the cells the first has marked;
        // two of 1 by 1 take one round.
        for (int left = count; left > 0; left -= step) {
            const auto room =
                CollectNearestRoom(_board, _emptyCells, isEmpty, _center, step, {data.Width, data.Height});
            for (const CellCoords place : room)
                ForCells(place, data, [&](CellCoords cell) { _isTaken[Place(cell)] = true; });
            places.insert(places.end(), room.begin(), room.end());
        }
        return places;
    }

private:
    std::size_t Place(CellCoords cell) const {
        // Column by column: with 8 rows, cell (2, 3) has the index 2 * 8 + 3 = 19.
        return std::size_t(cell.X) * std::size_t(_board.RowCount()) + std::size_t(cell.Y);
    }
    template <class Visit> static void ForCells(CellCoords topLeft, const ItemData& data, Visit visit) {
        for (int x = 0; x < data.Width; ++x)
            for (int y = 0; y < data.Height; ++y)
                visit(CellCoords{topLeft.X + x, topLeft.Y + y});
    }

    const Board& _board;
    BoardLayout _layout;
    std::vector<bool> _isFreed, _isTaken;
    std::vector<CellCoords> _emptyCells;
    const CellCoords _center;
};

} // namespace

DropPreview PreviewDrop(const Board& board, const BoardItem& item, CellCoords at, MergeRules rules) {
    DropPreview preview{at, PlanDrop(board, item, at, rules), {}};
    // LikelyMergeResult reads the first merged item, so an empty list must not get there.
    if (preview.plan.merging.empty()) return preview;
    std::vector<const BoardItem*> merged;
    for (const ItemId id : preview.plan.merging)
        merged.push_back(board.Find(id));
    RoomAfterMerge after(board, preview.plan, at);
    // The better items choose their places first, as in a real merge. Where data is null no item
    // is known, and nothing lands.
    for (const auto& [data, count] : LikelyMergeResult(merged))
        for (const CellCoords cell : data ? after.Take(*data, count) : std::vector<CellCoords>())
            preview.results.push_back({data->Name, cell});
    return preview;
}

// ---- The hand

ItemId Hand::Held() const {
    return _world.board.Find(_held) ? _held : ItemId::None;
}

Refusal Hand::CanLift(ItemId id) const {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return Refusal::NoItem;
    if (IsDragging()) return Refusal::HandIsFull;
    if (!item->CanInteract()) return Refusal::Busy;
    if (!item->Data->Draggable) return Refusal::NotDraggable;
    return _world.board.IsAwake(*item) ? Refusal::None : Refusal::OnDeadLand;
}

Refusal Hand::Lift(ItemId id) {
    if (const Refusal refusal = CanLift(id); refusal != Refusal::None) return _world.Refuse(refusal, id);
    _held = id;
    // Otherwise the same cell at the same revision could show the preview of the item held before.
    _previewRevision = -1;
    _world.board.SetUser(id, ItemUser::Hand);
    _world.Report("TAP", *_world.board.Find(id)->Data);
    return Refusal::None;
}

const DropPreview& Hand::Over(CellCoords cell) {
    const BoardItem* item = _world.board.Find(_held);
    if (!item) {
        _preview = {cell, {}, {}};
        _preview.plan.refusal = Refusal::NoItem;
    } else if (_previewRevision != _world.board.Revision() || _preview.cell != cell) {
        _preview = PreviewDrop(_world.board, *item, cell, _world.merging.RulesFor(*item));
        _previewRevision = _world.board.Revision();
    }
    return _preview;
}

Refusal Hand::Drop(CellCoords cell) {
    Board& board = _world.board;
    const BoardItem* item = board.Find(_held);
    if (!item) return Refusal::NoItem;
    if (const Refusal refusal = CheckDropArea(board, *item, cell); refusal != Refusal::None) {
        const Board::Act act(board);
        // PutBack empties _held, so the id is kept for the refusal.
        const ItemId id = _held;
        PutBack();
        return _world.Refuse(refusal, id, cell);
    }
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.AllStepsCount;
    _world.Report("DRAG", {{"drag_x", std::int64_t(cell.X)}, {"drag_y", std::int64_t(cell.Y)}});
    // The hand is emptied before the merge runs, so whatever that calls finds no drag going on.
    const ItemId id = std::exchange(_held, ItemId::None);
    Guard("Merge error", [&] { _world.merging.Drop(id, cell); });
    // Merging::Drop does this too, but not when it fails halfway; the item would then stay in use
    // by a hand that no longer holds it.
    board.SetUser(id, ItemUser::Nobody);
    return Refusal::None;
}

void Hand::PutBack() {
    const ItemId id = std::exchange(_held, ItemId::None);
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    _world.board.SetUser(id, ItemUser::Nobody);
    // From and to are the same, as a lifted item has not left its cell.
    _world.board.Tell(ItemMoved{id, item->Cell, item->Cell, ItemMove::Returned});
}

} // namespace Purrfold
