// The player's hand on the board: it carries an item, and shows at every moment what a drop would do.
//
// The items that will merge wobble towards the finger, others make room, rings lie where the results land.
#pragma once

#include "board/Hand.h"
#include "engine/draw/WorldView.h"
#include "engine/input/Touch.h"

#include <optional>
#include <vector>

namespace Purrfold {

class BoardView;
class ItemMotion;

class HandView final : public Drawable {
public:
    explicit HandView(BoardView& board)
        : _board(board) {}

    void Begin(ItemId item, const Touch& touch);
    void Move(const Touch& touch) { _finger = touch.position; }
    void End(const Touch& touch);
    bool IsHolding() const { return _item != ItemId::None; }

    void OnCreated() override;
    void OnUpdate() override;

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    friend class ResultView;
    Vec2 HeldPlace() const;
    CellCoords Below() const; // the held item
    void Hover(CellCoords cell);
    void ShowPreview(const DropPreview& preview);
    void EndPreview();
    void PaintFrame(Painter& painter, const Transform& toFrame, Vec2 topLeft, const BoardItem& item,
                    Color tint);

    BoardView& _board;
    ItemId _item = ItemId::None;
    Vec2 _finger; // frame points
    Vec2 _grip;   // from the finger to the middle of the item's first cell
    CellCoords _hovered;
    Vec2 _frame; // glides after the hovered cell
    std::int64_t _revision = -1;
    float _since = 0; // the preview began

    struct Ghost {
        const Sprite* sprite;
        CellCoords cell;
        Vec2 footprint;
    };
    std::vector<Ghost> _ghosts;
    std::vector<ItemId> _merging, _pushed;
    bool _isAllowed = true;
};

// The results of the merge, in a small cloud above the held item.
class ResultView final : public Drawable {
public:
    explicit ResultView(HandView& hand)
        : _hand(hand) {}

protected:
    void Paint(Painter& painter, const Transform& toFrame, float alpha) override;

private:
    HandView& _hand;
};

} // namespace Purrfold
