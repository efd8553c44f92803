/*
 * While an item is held, each update finds the cell under it, asks the hand in the world what a
 * drop there would do, and turns the answer into motion and pictures. Begin() notes the item, the
 * grip and the starting cell; OnUpdate() then passes the cell to Hover(), which rebuilds the
 * preview when the cell or the board has changed. Both Paint() methods only read what the preview
 * left: the merging items, the ghosts and the time since a merge preview began. End() clears the
 * preview before it drops the item or puts it back.
 */
#include "board/view/HandView.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "engine/draw/Painter.h"
#include "engine/draw/WorldCamera.h"
#include "engine/motion/Ease.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Clocks.h"

namespace Purrfold {

namespace {
constexpr Color allowed = Color::FromBytes(255, 255, 255, 235);
constexpr Color refused = Color::FromBytes(255, 95, 95, 235);
constexpr Color merging = Color::FromBytes(255, 226, 96, 245);
constexpr float pull = 0.16f; // of the finger on an item that rests on a cell
constexpr float lean = 0.5f;  // towards the finger, at most
constexpr float makeRoom = 0.3f;

// The way in which a neighbour moves aside: `index` counts the cells under the held item, column by column.
Vec2 SideOf(int index, const BoardItem& held) {
    // With a held item one cell wide every neighbour goes left. The middle cell of three by three,
    // index 4, meets none of the conditions below and goes left as well.
    const int width = held.Width(), column = index % width;
    if (width > 1 && column == width - 1) return {makeRoom, 0};
    if (width >= 3 && column >= 1) {
        if (index < width) return {0, makeRoom};
        if (index + width > width * held.Height()) return {0, -makeRoom};
    }
    return {-makeRoom, 0};
}
} // namespace

// The cloud is a child of its own because it needs another layer: the frames lie low among the
// tile borders, the cloud above the held item, which has order 0 in the same layer.
void HandView::OnCreated() {
    SetSorting(SortingLayer("TileBorders"), 0);
    Owner().AddChild("Results").Add<ResultView>(*this).SetSorting(SortingLayer("ItemsDrag"), 100);
}

// When the hand refuses to lift, nothing here has changed yet. The grip keeps the item from
// jumping to the finger: with the cell's middle at (3, 2) and the finger at (3.2, 1.9) it is
// (-0.2, 0.1), and adding it to the finger gives (3, 2) again.
void HandView::Begin(ItemId item, const Touch& touch) {
    World& world = _board.GetWorld();
    if (world.hand.Lift(item) != Refusal::None) return;
    _item = item;
    const BoardItem& held = *world.board.Find(item);
    const Vec2 finger = Service<WorldView>().MainCamera()->ScreenToWorld(touch.position);
    _grip = PlaceOf(held.Cell) - finger;
    _finger = touch.position;
    _hovered = held.Cell;
    _frame = PlaceOf(held.Cell);
    // No preview exists yet, and Hover() skips a cell it already knows at a known revision. A
    // number that the board doesn't have makes it build one for the starting cell, too.
    _revision = -1;
    if (ItemMotion* motion = _board.MotionOf(item)) {
        motion->Lift();
        motion->Need<ItemView>().SetSorting(SortingLayer("ItemsDrag"), 0);
    }
    _board.Camera().StandStill();
    _board.HideFrame();
    world.selection.Select(item); // shown in words; here the hand itself marks it
    Service<Sounds>().Play("pick", {.volume = 0.7f, .minPitch = 0.95f, .maxPitch = 1.08f});
}

// The finger is kept in frame points and converted at each call, so the place stays right when the
// camera drifts under a finger that rests.
Vec2 HandView::HeldPlace() const {
    return Service<WorldView>().MainCamera()->ScreenToWorld(_finger) + _grip;
}
// Over water it stays where it was.
CellCoords HandView::Below() const {
    const CellCoords cell = CellAt(HeldPlace());
    return _board.GetWorld().board.IsCell(cell) ? cell : _hovered;
}

void HandView::End(const Touch& touch) {
    if (!IsHolding()) return;
    _finger = touch.position;
    World& world = _board.GetWorld();
    // From here on IsHolding() is false, even while the drop is carried out. Below() still works
    // afterwards, for it needs only the finger, the grip and the hovered cell.
    const ItemId item = std::exchange(_item, ItemId::None);
    EndPreview();
    if (ItemMotion* motion = _board.MotionOf(item)) motion->LetGo();
    if (touch.isCancelled)
        world.hand.PutBack();
    else
        world.hand.Drop(Below()); // a quick hand is further than the last frame showed
}

void HandView::OnUpdate() {
    if (!IsHolding()) return;
    World& world = _board.GetWorld();
    const BoardItem* held = world.board.Find(_item);
    if (!held || world.hand.Held() != _item) { // it was destroyed in the hand
        _item = ItemId::None;
        EndPreview();
        return;
    }
    const float delta = Service<Clocks>().GameDelta();
    _since += delta;
    _board.Camera().DriftAt(_finger);
    Hover(Below());

    const Vec2 rest = PlaceOf(_hovered, held->Width(), held->Height());
    Vec2 beside = HeldPlace() - PlaceOf(_hovered);
    // Over water the hovered cell stays behind while the finger goes on, so the distance is
    // capped. A finger 3 units away counts as 1.2, and after `pull` the item strays no more than
    // 0.192 from its resting place.
    if (const float far = beside.Length(); far > 1.2f) beside *= 1.2f / far;
    if (ItemMotion* motion = _board.MotionOf(_item)) motion->Follow(rest + beside * pull);
    // The exponent makes the glide independent of the frame rate: at 60 frames a second it covers
    // about 37% of what is left, and two half frames come to the same as a whole one.
    _frame = Lerp(_frame, PlaceOf(_hovered), 1 - std::exp(-delta * 28));
}

void HandView::Hover(CellCoords cell) {
    World& world = _board.GetWorld();
    // A change of the board under a resting hand also asks for a new preview, but without the
    // sound, which belongs to a change of cell.
    if (cell == _hovered && _revision == world.board.Revision()) return;
    if (cell != _hovered)
        Service<Sounds>().Play("tap", {.volume = 0.25f, .minPitch = 1.3f, .maxPitch = 1.5f});
    _hovered = cell;
    const DropPreview& preview = world.hand.Over(cell);
    _revision = world.board.Revision();
    ShowPreview(preview);
}

// Expects the held item to be on the board; OnUpdate() has looked before it comes here. A refused
// drop moves no neighbours and shows no results: only the frame remains, in another colour and
// layer.
void HandView::ShowPreview(const DropPreview& preview) {
    EndPreview();
    const Board& board = _board.GetWorld().board;
    const BoardItem& held = *board.Find(_item);
    _isAllowed = preview.plan.refusal == Refusal::None;
    // A refusal is seen over clouds, too.
    SetSorting(SortingLayer(_isAllowed ? "TileBorders" : "LowerDrag"), 0);
    if (!_isAllowed) return;

    const Vec2 target = PlaceOf(preview.cell, held.Width(), held.Height());
    for (const ItemId id : preview.plan.merging) {
        ItemMotion* motion = id == _item ? nullptr : _board.MotionOf(id);
        if (!motion) continue;
        const Vec2 way = target - motion->Owner().Position();
        const float far = way.Length();
        // The pull is 0.35 at most and weaker close by: 3 units away gives 0.35, 0.4 units away
        // gives 0.14. An item exactly on the target has no direction to go, and dividing by its
        // distance would fail, so it is nudged upwards.
        motion->CallTo(far > 0 ? way * (std::min(1.f, far) / far * lean * 0.7f) : Vec2{0, 0.12f});
        _merging.push_back(id);
    }
    if (!_merging.empty()) {
        // Starts the growth of rings and cloud anew. Without a merge the time simply runs on.
        _since = 0;
        for (const auto& [name, cell] : preview.results)
            if (const ItemData* data = ItemLoader::Instance().Get(name))
                _ghosts.push_back({&Service<Sprites>().Get(data->Image ? data->Image.Name() : name),
                                   cell,
                                   {float(data->Width), float(data->Height)}});
    }
    // Those below it show that they will move.
    for (int x = 0, index = 0; x < held.Width(); ++x)
        for (int y = 0; y < held.Height(); ++y, ++index) {
            // A large neighbour turns up once for each cell it shares with the held item; the
            // first one decides its way. Merging items are left out because LeanTo() would end
            // their call.
            const BoardItem* below = board.ItemAt({preview.cell.X + x, preview.cell.Y + y});
            if (!below || below->Id == _item || std::ranges::count(_merging, below->Id) ||
                std::ranges::count(_pushed, below->Id))
                continue;
            if (ItemMotion* motion = _board.MotionOf(below->Id)) motion->LeanTo(SideOf(index, held));
            _pushed.push_back(below->Id);
        }
}

// Does no harm when there is nothing to end. Items are remembered by id, so one that has gone in
// the meantime is merely skipped.
void HandView::EndPreview() {
    for (const auto* items : {&_merging, &_pushed})
        for (const ItemId id : *items)
            if (ItemMotion* motion = _board.MotionOf(id)) motion->Calm();
    _merging.clear();
    _pushed.clear();
    _ghosts.clear();
}

// One picture for each cell. `topLeft` is the middle of the first cell, and rows count downwards
// while the world's y points up, hence the minus.
void HandView::PaintFrame(Painter& painter, const Transform& toFrame, Vec2 topLeft, const BoardItem& item,
                          Color tint) {
    const Sprite& sprite = Service<Sprites>().Get("cell_highlight");
    for (int x = 0; x < item.Width(); ++x)
        for (int y = 0; y < item.Height(); ++y)
            painter.Draw(sprite, toFrame * Transform::Make(topLeft + Vec2{float(x), -float(y)}, 0, {1, 1}),
                         tint);
}

void HandView::Paint(Painter& painter, const Transform& toFrame, float) {
    const Board& board = _board.GetWorld().board;
    const BoardItem* held = board.Find(_item);
    if (!held) return;
    const float pulse = 0.5f + 0.5f * std::sin(_since * 7);
    for (const ItemId id : _merging)
        if (const BoardItem* item = board.Find(id))
            PaintFrame(painter, toFrame, PlaceOf(item->Cell), *item,
                       merging.WithAlpha(0.55f + 0.35f * pulse));
    PaintFrame(painter, toFrame, _frame, *held, !_isAllowed ? refused : _merging.empty() ? allowed : merging);
    const float grown = Eased(Ease::OutBack, std::min(1.f, _since / 0.25f));
    for (const Ghost& ghost : _ghosts) {
        const Vec2 place = PlaceOf(ghost.cell, int(ghost.footprint.x), int(ghost.footprint.y));
        // The pulse runs from 0 to 1, so a full-grown ring measures 0.86 to 0.93 of the
        // footprint's shorter side: an item of two by one gets a ring for one cell.
        const float size = grown * (0.86f + 0.07f * pulse) * std::min(ghost.footprint.x, ghost.footprint.y);
        painter.Draw(Service<Sprites>().Get("merge_ring"),
                     toFrame * Transform::Make(place, _since * 40, {size, size}), Color{1, 1, 1, 0.95f});
    }
}

// Follows the picture of the held item, not its cell, so the cloud moves along with it. Emptying
// the ghosts is enough to make it disappear.
void ResultView::Paint(Painter& painter, const Transform& toFrame, float) {
    const BoardItem* held = _hand._board.GetWorld().board.Find(_hand._item);
    const ItemMotion* motion = held ? _hand._board.MotionOf(held->Id) : nullptr;
    if (!motion || _hand._ghosts.empty()) return;
    const std::size_t count = std::min<std::size_t>(_hand._ghosts.size(), 4);
    const float grown = Eased(Ease::OutBack, std::min(1.f, _hand._since / 0.22f));
    const float bob = 0.03f * std::sin(_hand._since * 5);
    const Vec2 place = motion->Owner().Position() + Vec2{0, 0.35f + float(held->Height()) / 2 + 0.38f + bob};
    // Interface pictures measure a hundredth of a unit.
    const Transform bubble = toFrame * Transform::Make(place, 0, Vec2{0.01f, 0.01f} * grown);
    // The 52 here matches the step of 0.52 units between pictures below. Two results give a panel
    // 128 wide, with pictures at -0.26 and 0.26 from its middle.
    const float width = 24 + 52 * float(count);
    painter.DrawIn(Service<Sprites>().Get("ui_panel_plain"), {-width / 2, -36, width, 74}, bubble,
                   {1, 1, 1, 0.96f});
    for (std::size_t i = 0; i < count; ++i) {
        const Sprite& sprite = *_hand._ghosts[i].sprite;
        const float at = (float(i) - float(count - 1) / 2) * 0.52f;
        painter.Draw(sprite, toFrame * Transform::Make(place + Vec2{at, 0.02f} * grown, 0,
                                                       Vec2{1, 1} * (ScaleToFit(sprite, 0.46f) * grown)));
    }
}

} // namespace Purrfold
