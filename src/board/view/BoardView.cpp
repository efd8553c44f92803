/*
 * Builds the scene of a board from the world's state and turns fingers into calls on that world.
 * OnCreated draws what the board already holds and then subscribes to its events, so later changes
 * arrive through Tell. PickObject resolves a pointer to one object, and the touch component on
 * that object calls TapItem, TapGround or TapCloud, or hands a drag to the hand or the camera. The
 * frame and the question above an item are shared by these paths: both are taken down through
 * Frame, and choosing an item replaces them.
 */
#include "board/view/BoardView.h"

#include "board/World.h"
#include "board/view/BoardSpace.h"
#include "board/view/BubbleView.h"
#include "board/view/CloudsView.h"
#include "board/view/GiftView.h"
#include "board/view/GroundView.h"
#include "board/view/HandView.h"
#include "board/view/ItemSign.h"
#include "board/view/QuadHeal.h"
#include "board/view/WorldZoomDrag.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "engine/draw/SpriteView.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "engine/templates/Templates.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "state/outside/GameSounds.h"

namespace Purrfold {

// The items root has to exist before the first AddItem, which parents its objects there, and the
// cloud signs are fetched only after the clouds have been shown.
void BoardView::OnCreated() {
    _ground = &Owner().AddChild("Ground").Add<GroundView>();
    _ground->Show(_world.board);
    _itemsRoot = &Owner().AddChild("Items");
    _effects = std::make_unique<BoardEffects>(Owner().AddChild("Effects"));
    _hand = &Owner().AddChild("Hand").Add<HandView>(*this);
    for (const BoardItem* item : _world.board.Items())
        AddItem(*item);
    for (const CellCoords cell : _world.board.Cells())
        ShowKey(cell);
    _clouds = &Owner().AddChild("Clouds").Add<CloudsView>();
    _clouds->Show(_world, _camera);
    for (const auto& [region, sign] : _clouds->Signs())
        sign->Add<CloudTouch>(*this, region);
    for (const auto& [id, state] : _world.bubbles.All()) {
        _bubbles[id] = &Owner().AddChild("Bubble").Add<BubbleView>();
        _bubbles[id]->Show(_world, id);
    }
    Owner().Add<GroundTouch>(*this);
    Life() += _world.board.Happened.Connect([this](const BoardEvents& events) { Tell(events); });
    // Who looks at a cat has let go of the item before it.
    Life() += _world.selection.Changed.Connect([this] {
        // Select sets _selected before it tells the world, so its own change finds both ids equal
        // and leaves the new frame standing. HideFrame touches only the view and so does not
        // change the selection from inside its own signal.
        if (_selected != ItemId::None && _world.selection.Item() != _selected) HideFrame();
    });
    Life() += Service<Pointers>().AddPicker(*this);
    Life() += Service<Scheduler>().Every(GameSeconds{3.5}, [this] { Beckon(); });
}

// Zero or a negative delay runs the action at once, inside the caller; anything longer waits in
// game seconds and is held by Life().
void BoardView::After(float seconds, std::function<void()> action) {
    if (seconds <= 0) return action();
    Life() += Service<Scheduler>().After(GameSeconds{seconds}, std::move(action));
}

// ---- Items

ItemMotion* BoardView::MotionOf(ItemId item) const {
    // Null means either an item without an object here or an object without an ItemMotion, so
    // callers test the result.
    const auto found = _items.find(item);
    return found == _items.end() ? nullptr : found->second->Find<ItemMotion>();
}

Object& BoardView::AddItem(const BoardItem& item) {
    auto& templates = Service<Templates>();
    // An item named "Fish" gets the template "Items/Fish" if there is one, and "Items/Default"
    // otherwise.
    const std::string own = "Items/" + item.Name();
    Object& object = templates.Instantiate(templates.Exists(own) ? own : "Items/Default", _itemsRoot);
    object.name = item.Name();
    object.SetPosition(PlaceOf(item.Cell, item.Width(), item.Height()));
    object.Need<ItemView>().SetItem(*item.Data);
    object.Need<ItemTouch>().SetItem(*this, item.Id);
    object.Need<ItemMotion>().SetEnabled(false);
    if (ItemSign::IsNeededFor(item)) object.Add<ItemSign>(_world, item.Id);
    if (auto* healing = object.Find<QuadHeal>()) healing->Init(_world, item);
    if (auto* scale = object.Find<DurabilityScale>()) scale->Init(item.State);
    // Must be stored before the next two calls: DrawLook and Settle look the object up in _items
    // and return without doing anything when they do not find it.
    _items[item.Id] = &object;
    DrawLook(item.Id);
    Settle(item.Id);
    return object;
}

void BoardView::Beckon() {
    std::vector<ItemId> waiting;
    for (const BoardItem* item : _world.board.Items())
        if (item->Data->DropReward && item->Data->Disposable && item->CanInteract() &&
            _world.board.IsAwake(*item))
            waiting.push_back(item->Id);
    // With nobody waiting there is no valid index to draw, so the random pick below needs at least
    // one entry.
    if (waiting.empty()) return;
    if (ItemMotion* motion = MotionOf(waiting[std::size_t(_random.Range(0, int(waiting.size())))])) {
        motion->Hop(0.13f, 0);
        motion->Shine();
    }
}

// Derives the look from all cells under the item, so it has to run again when the ground below
// changes. One unrevealed cell is enough to hide a large item, and one dead cell is enough to give
// it the dead look.
void BoardView::DrawLook(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    const auto found = _items.find(id);
    if (!item || found == _items.end()) return;
    auto& view = found->second->Need<ItemView>();
    bool isHidden = false;
    const FieldState* dead = nullptr;
    for (const CellCoords cell : _world.board.CellsUnder(*item)) {
        const FieldState& ground = _world.board.At(cell);
        isHidden |= !ground.IsRevealed();
        // With several dead cells the last one visited decides the grade, and with it the light.
        if (ground.IsDead()) dead = &ground;
    }
    view.SetHidden(isHidden);
    if (!dead) return view.SetLivingLook();
    const DiedLandData* grade = DiedLandLoader::Instance().Get(DeadLand::GradeOf(*dead));
    const float light = grade ? grade->DeadItemBrightness : 0.8f;
    // The tint is slightly cool: a light of 0.8 gives 0.784 red, 0.8 green and 0.896 blue.
    view.SetDeadLook({light * 0.98f, light, light * 1.12f, 1});
}

// Rows count towards the front, so an item at Y 3 with a height of 2 is sorted by row 3 + 2 - 1 =
// 4. Sorted by its own cell, it would rank with row 3 although it also covers row 4.
void BoardView::Settle(ItemId id) {
    const BoardItem* item = _world.board.Find(id);
    const auto found = _items.find(id);
    if (!item || found == _items.end()) return;
    // A large one stands on its front row.
    const CellCoords front{item->Cell.X, item->Cell.Y + item->Height() - 1};
    found->second->Need<ItemView>().SetSorting(SortingLayer("ItemsClouds"), ItemOrder(front));
}

// Shows what a locked cell waits for.
void BoardView::ShowKey(CellCoords cell) {
    const FieldState& ground = _world.board.At(cell);
    const auto key = _keys.find({cell.X, cell.Y});
    // The old picture goes first, whatever follows. Calling this again therefore refreshes a key,
    // or removes it once the cell no longer asks for an item.
    if (key != _keys.end()) {
        key->second->Destroy();
        _keys.erase(key);
    }
    const ItemData* data = ground.KeyItem().empty() ? nullptr : ItemLoader::Instance().Get(ground.KeyItem());
    if (!data || !ground.IsRevealed()) return;
    Object& object = Owner().AddChild("Key");
    object.SetPosition(PlaceOf(cell));
    auto& ring = object.AddChild("Ring").Add<SpriteView>("cell_target");
    // One below the selection tiles, which use 0 in the same layer.
    ring.SetSorting(SortingLayer("TileBorders"), -1);
    auto& picture = object.AddChild("Picture").Add<SpriteView>(data->Image ? data->Image.Name() : data->Name);
    picture.Owner().SetScale(ScaleToFit(*picture.Shown(), 0.7f));
    picture.SetTint({1, 1, 1, 0.5f});
    picture.SetSorting(SortingLayer("ItemsClouds"), ItemOrder(cell));
    // On dead land the picture stays still; on living land it bobs up and down without end.
    if (ground.IsDead())
        picture.SetDeadLook({});
    else
        Tween::Move(picture.Owner(), {0, 0.1f}, 0.8f).With(Ease::InOutSine).Loops(Endless, Loop::Yoyo);
    _keys[{cell.X, cell.Y}] = &object;
}

// ---- Selection

void BoardView::Select(ItemId id) {
    // Frame comes before the world is told, so that _selected already holds the new id when the
    // change is reported. It also closes an open question.
    Frame(id);
    if (id != ItemId::None)
        _world.selection.Select(id);
    else
        _world.selection.Clear();
}

// Changes only what is drawn and _selected, never the world's selection. An id the board does not
// know still becomes _selected, but gets no tiles.
void BoardView::Frame(ItemId id) {
    EndQuestion();
    if (_selection) _selection->Destroy();
    _selected = id;
    if (const BoardItem* item = _world.board.Find(id)) {
        constexpr Color active = Color::FromBytes(255, 255, 255, 220),
                        top = Color::FromBytes(255, 214, 110, 220);
        Object& frame = Owner().AddChild("Selection");
        frame.SetPosition(PlaceOf(item->Cell));
        for (int x = 0; x < item->Width(); ++x)
            for (int y = 0; y < item->Height(); ++y) {
                Object& tile = frame.AddChild("Tile");
                // Rows run downwards while y grows upwards, so the tile in column 1 of row 2 lies
                // at {1, -2} within the frame.
                tile.SetPosition({float(x), -float(y)});
                auto& view = tile.Add<SpriteView>("cell_highlight");
                // Items that merge into something get the white tint, the others the golden one.
                view.SetTint(item->Data->MergeResult ? active : top);
                view.SetSorting(SortingLayer("TileBorders"), 0);
            }
        _selection = frame;
    }
}

// A tap that would use up something precious is asked for twice.
void BoardView::AskForTap(ItemId id) {
    EndQuestion();
    // The item must be on the board, because the result is dereferenced without a test. TapItem
    // calls this only after the world has answered that the tap needs confirmation.
    const BoardItem& item = *_world.board.Find(id);
    Object& question = Owner().AddChild("TapConfirm");
    constexpr float above = 0.35f;
    // The mark floats 0.35 above the item's upper edge: 0.85 above the middle for a height of 1,
    // and 1.35 for a height of 2.
    Vec2 place = PlaceOf(item.Cell, item.Width(), item.Height()) + Vec2{0, above + float(item.Height()) / 2};
    place.y = std::min(place.y, _camera.FreeView().Top() - above); // not below the counters
    question.SetPosition(place);
    question.Add<TapConfirm>(*this, id);
    // The check has the higher order, 41 against 40, and so lies on the button.
    for (const auto& [sprite, size, order] :
         {std::tuple("ui_round_button_green", 0.66f, 40), std::tuple("ui_icon_check", 0.38f, 41)}) {
        auto& view = question.AddChild(sprite).Add<SpriteView>(sprite);
        view.SetSorting(SortingLayer("LowerDrag"), order);
        view.Owner().SetScale(ScaleToFit(*view.Shown(), size));
    }
    question.SetScale(0);
    Tween::Scale(question, 1, 0.3f).With(Ease::OutBack);
    _question = question;
    _questioned = id;
}
void BoardView::EndQuestion() {
    // May be called with no question open; Frame does so on each change of selection.
    if (_question) _question->Destroy();
    _questioned = ItemId::None;
}

// The question is tested on its own, since an item can be asked about after a double tap has
// already taken its frame away.
void BoardView::Forget(ItemId id) {
    if (_questioned == id) EndQuestion();
    if (_selected == id) HideFrame();
}

// ---- Touch

Object* BoardView::PickObject(Vec2 framePoint) {
    const WorldCamera* camera = Service<WorldView>().MainCamera();
    if (!camera) return nullptr;
    const Vec2 place = camera->ScreenToWorld(framePoint);
    if (Object* floating = FloatingAt(place)) return floating;
    const BoardItem* item = _world.board.ItemAt(CellAt(place));
    // Empty cells, sleeping items and hidden ones answer with the board's own object. That one
    // carries GroundTouch, so the tap ends in TapGround and a drag moves the camera.
    if (!item || !_world.board.IsAwake(*item)) return &Owner();
    const auto found = _items.find(item->Id);
    return found == _items.end() || found->second->Need<ItemView>().IsHidden() ? &Owner() : found->second;
}

Object* BoardView::FloatingAt(Vec2 place) const {
    // The order of these tests decides who gets the finger where things overlap: gifts, bubbles,
    // cloud signs, the question, and last an item's own sign.
    for (const auto& [id, gift] : _gifts)
        if (gift && Distance(gift->Owner().Position(), place) < GiftView::Radius) return &gift->Owner();
    // Bubbles are sorted by id when drawn, so walking the map backwards meets the uppermost first.
    // The added 0.1 lifts the tested middle to about where Paint draws the swaying bubble.
    for (auto bubble = _bubbles.rbegin(); bubble != _bubbles.rend(); ++bubble)
        if (Distance(bubble->second->Owner().Position() + Vec2{0, 0.1f}, place) < BubbleView::Radius)
            return &bubble->second->Owner();
    if (Object* sign = _clouds->SignAt(place)) return sign;
    // The reach of 0.38 is a little more than half the button's size of 0.66.
    if (_question && Distance(_question->Position(), place) < 0.38f) return _question.Get();
    // An item's own sign lies on its cells.
    const BoardItem* item = _world.board.ItemAt(CellAt(place));
    const auto found = item ? _items.find(item->Id) : _items.end();
    const ItemSign* sign = found == _items.end() ? nullptr : found->second->Find<ItemSign>();
    return sign && sign->AsksForTap(place) ? found->second : nullptr;
}

bool BoardView::StopGliding() {
    return _camera.StopGliding();
}

bool BoardView::IsThingAt(Vec2 place) const {
    const BoardItem* item = _world.board.ItemAt(CellAt(place));
    return item && _world.board.IsAwake(*item);
}

void BoardView::TapItem(ItemId id, Confirmed confirmed) {
    const BoardItem* item = _world.board.Find(id);
    if (!item) return;
    // A refused tap ends here, before the sound and the selection, so the frame stays where it
    // was.
    if (const Refusal refusal = _world.items.CanTap(id); refusal != Refusal::None) {
        _world.items.Tap(id); // it tells why
        return;
    }
    Service<GameSounds>().Play(GameSound::ItemTap);
    // Kept now, because HideFrame and Select both pass through Frame, which ends the question and
    // resets _questioned.
    const ItemId questioned = _questioned;
    constexpr double doubleTap = 0.6;
    const double now = Service<Clocks>().Game().value;
    // Taps on the chosen item at 10.0 and 10.5 game seconds make a pair; at 10.0 and 10.7 they do
    // not. A pair clears _selected, so a third quick tap counts as a first one again.
    const bool isSecond = id == _selected && now - _lastSelected <= doubleTap;
    if (isSecond) {
        HideFrame();
    } else {
        // Only a draggable item stamps the time that the next tap is measured against.
        if (item->Data->Draggable) _lastSelected = now;
        Select(id);
    }
    if (ItemMotion* motion = MotionOf(id)) motion->Punch(0.13f);
    // This and the chest tag are read before Tap, which may take the item off the board; the
    // pointer is not used after that call.
    const bool isStore = ItemStores::SettingsOf(*item); // quick taps empty it, and call nobody
    const bool isChest = std::ranges::count(item->Data->Tags, "Chests") > 0;
    const TapResult result = _world.items.Tap(id, confirmed);
    // One whose window asks is still there, and rings when it opens.
    if (isChest && result == TapResult::RewardGiven && !_world.board.Find(id))
        Service<GameSounds>().Play(GameSound::OpenChest);
    if (isSecond && !isStore) _world.collecting.RequestWork(id);
    // An item that was already being asked about is not asked again, so tapping it once more just
    // closes the question. Only the mark itself passes Confirmed::Yes.
    if (result == TapResult::NeedsConfirmation && questioned != id) AskForTap(id);
    itemTapped(id, result);
}

void BoardView::TapGround(Vec2 place) {
    const CellCoords cell = CellAt(place);
    // Remembered before Deselect clears it, because a tap on living land may still move this item.
    const ItemId selected = _selected;
    Deselect();
    if (!_world.board.IsCell(cell)) {
        _effects->Ring(place, {1, 1, 1, 0.6f}, 0.7f);
        return;
    }
    // A negative region means that no cloud covers the cell. Clouds are tested before the ground,
    // so what lies beneath one does not react.
    if (const int region = _world.clouds.RegionAt(cell); region >= 0) return TapCloud(region, cell);
    const FieldState& ground = _world.board.At(cell);
    _ground->Dip(cell);
    // Tested before IsDead, so that such land sends its signal and does not show the healing bar.
    if (ground.CheckFlag(FieldStatus::SUPER_DEAD)) {
        superDeadLandTapped(cell);
    } else if (ground.IsDead()) {
        ShowHealing(cell);
    } else if (selected != ItemId::None && _world.hand.CanLift(selected) == Refusal::None) {
        // It goes where the player points.
        _world.hand.Lift(selected);
        _world.hand.Drop(cell);
    } else if (selected == ItemId::None && !ground.KeyItem().empty()) {
        // The frame of a key speaks for what it opens.
        if (const int locked = _world.clouds.LockedBy(ground.KeyItemGroup()); locked >= 0)
            TapCloud(locked, cell);
    }
}

void BoardView::TapCloud(int region, CellCoords cell) {
    const CloudTap result = _world.clouds.Tap(region);
    // An opened cloud needs nothing more here, as its opening is shown through the board's events.
    // What follows is for a refusal, and the cell only says where the puff appears.
    if (result == CloudTap::Opened) return;
    Service<Sounds>().Play("error", {.volume = 0.5f});
    _clouds->RefuseAt(region);
    _clouds->Puff(cell);
    cloudTapped(region, result);
}

void BoardView::ShowHealing(CellCoords cell) {
    const FieldState& ground = _world.board.At(cell);
    Object& sign = Service<Templates>().Instantiate("Terrains/HealProgress", &Owner());
    sign.SetPosition(PlaceOf(cell));
    // DeadCount runs down from DeadMax: with 4 left of 10 the sign reads "6/10" and the bar stands
    // at 0.6. A maximum of 0 leaves the bar empty and avoids dividing by zero.
    const int healed = ground.DeadMax - ground.DeadCount();
    sign.Child("Canvas/Bar")
        ->Need<ProgressBar>()
        .SetValue(ground.DeadMax > 0 ? float(healed) / float(ground.DeadMax) : 0);
    sign.Child("Canvas/Text")
        ->Need<Label>()
        .SetText(std::to_string(healed) + "/" + std::to_string(ground.DeadMax));
    sign.SetScale(0);
    // The sign shows for 0.2 + 1 + 0.15 = 1.35 seconds and then destroys itself. The captured
    // reference names the object, not a local, so it still holds when the call comes.
    Sequence(sign)
        .Append(Tween::Scale(sign, 1, 0.2f).With(Ease::OutBack))
        .Interval(1)
        .Append(Tween::Scale(sign, 0, 0.15f).With(Ease::InQuad))
        .Call([&sign] { sign.Destroy(); });
}

void ItemTouch::OnPointerDown(const Touch&) {
    if (_board && _board->GetWorld().hand.CanLift(_item) == Refusal::None) Need<ItemMotion>().Punch(0.05f);
}
void ItemTouch::OnPointerClick(const Touch&) {
    if (_board) _board->TapItem(_item);
}
void ItemTouch::OnBeginDrag(const Touch& touch) {
    // Decided once and kept until the finger lifts, so that a drag begun with the camera also ends
    // with it, even if the item becomes liftable meanwhile. Without a board this is true as well,
    // and nothing begins.
    _isPanning =
        !_board || _board->Hand().IsHolding() || _board->GetWorld().hand.CanLift(_item) != Refusal::None;
    if (!_isPanning)
        _board->Hand().Begin(_item, touch);
    else if (_board)
        _board->Camera().BeginPan();
}
void ItemTouch::OnDrag(const Touch& touch) {
    if (!_board) return;
    if (_isPanning)
        _board->Camera().Pan(touch.moved);
    else
        _board->Hand().Move(touch);
}
void ItemTouch::OnEndDrag(const Touch& touch) {
    if (!_board) return;
    if (_isPanning)
        _board->Camera().EndPan();
    else
        _board->Hand().End(touch);
}

void CloudTouch::OnPointerClick(const Touch&) {
    _board.Deselect();
    // The puff appears at the sign's own cell. TapCloud does not clear the selection itself, hence
    // the call before it.
    _board.TapCloud(_region, CellAt(Owner().WorldPosition()));
}

void GroundTouch::OnPointerClick(const Touch& touch) {
    // Counts where the finger went down, not where it was lifted, so a small slide does not change
    // the cell.
    _board.TapGround(Service<WorldView>().MainCamera()->ScreenToWorld(touch.pressedAt));
}
// Drags on the ground go straight to the camera and leave the selection as it is.
void GroundTouch::OnBeginDrag(const Touch&) {
    _board.Camera().BeginPan();
}
void GroundTouch::OnDrag(const Touch& touch) {
    _board.Camera().Pan(touch.moved);
}
void GroundTouch::OnEndDrag(const Touch&) {
    _board.Camera().EndPan();
}

} // namespace Purrfold
