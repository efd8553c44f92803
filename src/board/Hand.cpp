#include "board/Hand.h"

#include "board/CellSearch.h"
#include "board/MergeResult.h"
#include "data/catalogue/ItemLoader.h"
#include "level/World.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

// ---- The preview

namespace {

// The empty cells as the board will know them after the drop, in that order, while it is carried out in
// thought.
class Emptying {
public:
    Emptying(const Board& board, const DropPlan& plan, CellCoords center)
        : _board(board)
        , _layout(board)
        , _cells(board.Indexes.EmptyFields.Cells())
        , _center(center) {
        for (const auto& [id, to] : plan.moves)
            _layout.Put(*board.Find(id), to);
        for (const auto& [id, to] : plan.moves)
            for (const CellCoords cell : board.CellsUnder(*board.Find(id)))
                if (_layout.IsEmpty(cell)) _cells.push_back(cell);
        for (const ItemId id : plan.merging)
            Free(*board.Find(id));
        // Dead land below merged items comes to life, after they are gone.
        _cells.insert(_cells.end(), _healed.begin(), _healed.end());
    }

    std::optional<CellCoords> Take(const ItemData& data) {
        const auto isEmpty = [&](CellCoords cell) {
            if (std::ranges::find(_taken, cell) != _taken.end()) return false;
            return _layout.IsEmpty(cell) || std::ranges::find(_healed, cell) != _healed.end();
        };
        const CellSize size{data.Width, data.Height};
        const auto room = CollectNearestRoom(_board, _cells, isEmpty, _center, 1, size);
        if (room.empty()) return std::nullopt;
        for (int x = 0; x < size.Width; ++x)
            for (int y = 0; y < size.Height; ++y)
                _taken.push_back({room[0].X + x, room[0].Y + y});
        return room[0];
    }

private:
    void Free(const BoardItem& item) {
        const CellCoords at = _layout.CellOf(item);
        _layout.Take(item);
        for (int x = 0; x < item.Width(); ++x) {
            for (int y = 0; y < item.Height(); ++y) {
                const CellCoords cell{at.X + x, at.Y + y};
                std::erase(_cells, cell);
                (_board.IsActive(cell) ? _cells : _healed).push_back(cell);
            }
        }
    }

    const Board& _board;
    BoardLayout _layout;
    std::vector<CellCoords> _cells, _healed, _taken;
    const CellCoords _center;
};

} // namespace

DropPreview PreviewDrop(const Board& board, const BoardItem& item, CellCoords at, MergeRules rules) {
    DropPreview preview{at, PlanDrop(board, item, at, rules), {}};
    if (preview.plan.merging.empty()) return preview;
    std::vector<const BoardItem*> merged;
    for (const ItemId id : preview.plan.merging)
        merged.push_back(board.Find(id));
    Emptying after(board, preview.plan, at);
    for (const ItemData* data : LikelyMergeResult(merged))
        if (const auto cell = data ? after.Take(*data) : std::nullopt)
            preview.results.push_back({data->Name, *cell});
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
        const ItemId id = _held;
        PutBack();
        return _world.Refuse(refusal, id, cell);
    }
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.AllStepsCount;
    _world.Report("DRAG", {{"drag_x", std::int64_t(cell.X)}, {"drag_y", std::int64_t(cell.Y)}});
    const ItemId id = std::exchange(_held, ItemId::None);
    Guard("Merge error", [&] { _world.merging.Drop(id, cell); });
    board.SetUser(id, ItemUser::Nobody);
    return Refusal::None;
}

void Hand::PutBack() {
    const ItemId id = std::exchange(_held, ItemId::None);
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    _world.board.SetUser(id, ItemUser::Nobody);
    _world.board.Tell(ItemMoved{id, item->Cell, item->Cell, ItemMove::Returned});
}

} // namespace Purrfold
