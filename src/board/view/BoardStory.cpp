// How each event of the board is shown.
#include "board/World.h"
#include "board/view/BoardEffects.h"
#include "board/view/BoardSpace.h"
#include "board/view/BoardView.h"
#include "board/view/BubbleView.h"
#include "board/view/CloudsView.h"
#include "board/view/GiftView.h"
#include "board/view/GroundView.h"
#include "board/view/HandView.h"
#include "board/view/ItemSign.h"
#include "board/view/WorldZoomDrag.h"
#include "engine/motion/Tween.h"
#include "engine/sound/Sounds.h"
#include "framework/windows/PassingWindow.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameSounds.h"

namespace Purrfold {

namespace {
constexpr float gathering = 0.22f; // merging items fly together
constexpr float nextLink = 0.5f;   // then the chain goes on
constexpr Color gold = Color::FromBytes(255, 222, 110);
constexpr Color light = Color::FromBytes(255, 246, 170);
constexpr Color living = Color::FromBytes(196, 255, 160);

// A bought island opens below the till, or while the camp is still being entered.
bool IsBoardHidden() {
    // A missing manager hides nothing. Otherwise one window that covers the board, or a locked
    // screen, is enough.
    auto& context = GameContext::Current();
    const auto* windows = context.Find<IWindowManager>();
    const auto* lockers = context.Find<IScreenLockerManager>();
    return (windows && std::ranges::any_of(windows->GetWindows(), &CoversBoard)) ||
           (lockers && lockers->IsLocked());
}
} // namespace

// What the model did at once is told one thing after another.
struct BoardView::Moment {
    // Seconds from the start of Tell. ItemsMerged moves it on, so what follows a merge in the same
    // batch is shown after it.
    float delay = 0;
    Vec2 mergedAt;
    // Counters that space out cells and items of the same batch, so that they come one after
    // another.
    int healed = 0, appeared = 0;
    // Filled by LandHealed and CloudOpened, read by ItemWoke and by the points in Tell. An entry
    // therefore helps only those events that come later in the batch.
    std::map<std::pair<int, int>, float> wakes; // by cell: when its ground is seen to wake
    // What is given at a cell; each kind shows one number there, above the others.
    std::map<std::pair<int, int>, int> points;
    std::map<std::pair<int, int>, std::map<MoneyName, int>> money;
};

// Show runs for each event at once and in order, but mostly schedules its effects with After,
// using the times in the shared Moment. Money and points are only summed up on the way and shown
// after the loop, so several gifts at one cell make one number per kind.
void BoardView::Tell(const BoardEvents& events) {
    const bool opensClouds = std::ranges::any_of(
        events, [](const BoardEvent& event) { return std::holds_alternative<CloudOpened>(event); });
    // The whole batch waits, not just the cloud, because its other events take their times from
    // the same Moment.
    if (opensClouds && IsBoardHidden()) return _unseen.push_back(events);
    Moment now;
    for (const BoardEvent& event : events)
        Guard("BoardView", [&] { std::visit([&](const auto& e) { Show(e, now); }, event); });
    constexpr float line = 0.34f;
    std::map<std::pair<int, int>, int> lines;
    for (const auto& [cell, money] : now.money)
        for (const auto& [name, amount] : money) {
            // Numbers at one cell are stacked by a shared count of lines: with two kinds of money
            // and points they stand 0, 0.34 and 0.68 above the place.
            const Vec2 place = PlaceOf({cell.first, cell.second}), above{0, line * float(lines[cell]++)};
            After(now.delay, [this, place, above, name, amount] {
                _effects->Money(place, name, amount);
                _effects->Score(place + above, "+" + std::to_string(amount), gold);
            });
        }
    for (const auto& [cell, points] : now.points) {
        // Points for a cell that wakes in this batch appear together with its waking; others come
        // 0.1 s after the current delay.
        const auto wakes = now.wakes.find(cell);
        const float delay = wakes == now.wakes.end() ? now.delay + 0.1f : wakes->second;
        const Vec2 above{0, line * float(lines[cell]++)};
        _effects->Score(PlaceOf({cell.first, cell.second}) + above, "+" + std::to_string(points), {}, delay);
    }
    if (opensClouds) cloudsLeave();
}

void BoardView::OnUpdate() {
    if (_unseen.empty() || IsBoardHidden()) return;
    constexpr float thanks = 0.6f; // follow the till, and hide the board once more
    // Tell checks again after the pause. If a window has covered the board by then, the batch goes
    // back to the end of the queue. The events are moved into the callback before pop_front
    // removes their slot.
    After(thanks, [this, events = std::move(_unseen.front())] { Tell(events); });
    _unseen.pop_front();
}

// The target comes from the model's present cell and not from the event, so the item flies to
// where it stands now. Without a view or a model item there is nothing to move.
void BoardView::Show(const ItemMoved& e, Moment&) {
    ItemMotion* motion = MotionOf(e.item);
    const BoardItem* item = _world.board.Find(e.item);
    if (!motion || !item) return;
    motion->Calm();
    motion->LetGo();
    const Vec2 to = PlaceOf(item->Cell, item->Width(), item->Height());
    const bool isPushed = e.how == ItemMove::Pushed;
    // Time grows with distance within limits: half a cell would take 0.06 s and gets 0.09, two
    // cells take 0.24, and from 2.5 cells on it stays at 0.3. Pushed items take 0.3 s in a small
    // arc and land without a sound.
    const float way = Distance(motion->Owner().Position(), to);
    motion->Fly({.to = to,
                 .seconds = isPushed ? 0.3f : std::clamp(way * 0.12f, 0.09f, 0.3f),
                 .height = isPushed ? 0.22f : 0,
                 .onEnd = [this, id = e.item, isPushed] {
                     Settle(id);
                     if (!isPushed)
                         Service<Sounds>().Play("drop",
                                                {.volume = 0.6f, .minPitch = 0.95f, .maxPitch = 1.1f});
                 }});
    // An item that was let go over its own cell has from equal to to, and gives no error sound.
    if (e.how == ItemMove::Returned && e.from != e.to) Service<Sounds>().Play("error", {.volume = 0.4f});
}

// The model is ahead of what is told here, so the item may be gone again already; then nothing is
// made. One that has its object keeps it, as a second would replace the first in the view.
void BoardView::Show(const ItemAppeared& e, Moment& now) {
    const BoardItem* item = _world.board.Find(e.item);
    if (!item || _items.contains(e.item)) return;
    Object& object = AddItem(*item);
    auto& motion = object.Need<ItemMotion>();
    auto& view = object.Need<ItemView>();
    const Vec2 rest = PlaceOf(item->Cell, item->Width(), item->Height());
    if (e.moveCamera) _camera.MoveCamera(rest);
    // The object exists from here on but gets no entrance. When CloudOpened reaches its cell, the
    // item is drawn anew and grows there.
    if (view.IsHidden()) return;

    const bool isMerged = e.how == ItemEntry::Merged;
    // Items of one batch follow each other by 0.06 s, so the third starts 0.12 s after the first.
    const float delay = now.delay + 0.06f * float(now.appeared++);
    const auto settle = [this, id = e.item] { Settle(id); };
    if (e.isMeteorite && HasRichEffects()) {
        constexpr float falling = 0.7f;
        object.SetPosition(rest + Vec2{1.6f, 6});
        view.SetSorting(SortingLayer("ItemsDrag"), 0);
        motion.Fly({.to = rest, .seconds = falling, .delay = delay, .onEnd = settle});
        // The impact is shown after three quarters of the fall, 0.525 s after its start.
        After(delay + falling * 0.75f, [this, rest] {
            _effects->Burst("merge", rest);
            _effects->Burst("smoke", rest);
            _effects->Ring(rest, gold, 1.8f);
            _camera.ShakeCamera(0.5f, 0.06f);
            Ripple(rest, 0.2f, 0);
            Service<Sounds>().Play("drop");
        });
        return;
    }
    // A bubble still on show wins over the cell in the event, since it floats freely and its real
    // position is needed. Without either, the item appears in place and does not fly.
    Vec2 from = e.from ? PlaceOf(*e.from, item->Width(), item->Height()) : rest;
    if (const auto bubble = _bubbles.find(e.bubble); bubble != _bubbles.end())
        from = bubble->second->Owner().Position();
    object.SetPosition(from);
    motion.Appear(delay);
    if (Distance(from, rest) > 0.1f) {
        view.SetSorting(SortingLayer("LowerDrag"), 10);
        motion.Fly({.to = rest, .seconds = 0.38f, .height = 0.5f, .onEnd = settle});
    }
    if (e.how == ItemEntry::Replaced)
        After(delay + 0.2f, [this, rest] {
            _effects->Burst("merge", rest);
            _effects->Ring(rest, gold, 1.8f);
            Ripple(rest, 0.12f, 0);
            Service<Sounds>().Play("merge_4", {.volume = 0.8f});
        });
    // Merged items have the effects of ItemsMerged, and placed ones get no pick sound or glow
    // either.
    if (!isMerged && e.how != ItemEntry::Placed) {
        constexpr float flight = 0.38f;
        After(delay,
              [] { Service<Sounds>().Play("pick", {.volume = 0.5f, .minPitch = 1.1f, .maxPitch = 1.3f}); });
        // Looked up by id again on landing, as the item may have been removed or merged during its
        // flight.
        After(delay + flight, [this, id = e.item] {
            const auto landed = _items.find(id);
            if (landed != _items.end()) _effects->GlowBelow(*landed->second);
        });
    }
}

// The item leaves the map and loses its touch before it vanishes, so later events and taps no
// longer reach it. If ItemsMerged took it before, it is not found and nothing happens.
void BoardView::Show(const ItemRemoved& e, Moment& now) {
    const auto found = _items.find(e.item);
    if (found == _items.end()) return;
    Object& object = *found->second;
    _items.erase(found);
    Forget(e.item);
    object.Need<ItemTouch>().SetEnabled(false);
    object.Need<ItemMotion>().Vanish(now.delay);
    const bool isBroken = e.source == ItemRemoveSource::DESTROYBYENEMY ||
                          e.source == ItemRemoveSource::DESTROYBYCAT ||
                          e.source == ItemRemoveSource::TIMEOUT || e.source == ItemRemoveSource::UPGRADE ||
                          e.source == ItemRemoveSource::COLLECT;
    // The place is copied now, because the smoke comes later and must not depend on the object.
    if (isBroken)
        After(now.delay + 0.1f, [this, place = object.Position()] { _effects->Burst("smoke", place); });
}

// If LandHealed or CloudOpened noted a time for this cell earlier in the batch, the item waits for
// it and changes its look together with the ground.
void BoardView::Show(const ItemWoke& e, Moment& now) {
    const auto wakes = now.wakes.find({e.cell.X, e.cell.Y});
    const float delay = wakes == now.wakes.end() ? now.delay : wakes->second;
    After(delay, [this, id = e.item] {
        DrawLook(id);
        ItemMotion* motion = MotionOf(id);
        // A fully transparent item gets its new look but no shine or hop.
        if (!motion || !motion->Need<ItemView>().pose.alpha) return;
        motion->Shine();
        motion->Hop(0.28f, 0);
    });
}

void BoardView::Show(const ItemFilled& e, Moment& now) {
    // The event is copied, as it may not outlive the batch. The number is shown at the cell even
    // if the item has gone by then.
    After(now.delay, [this, e] {
        if (ItemMotion* motion = MotionOf(e.item)) motion->Punch(0.13f);
        _effects->Score(PlaceOf(e.cell), "+" + std::to_string(e.amount), gold);
    });
}

void BoardView::Show(const ItemDamaged& e, Moment&) {
    const auto found = _items.find(e.item);
    if (found == _items.end()) return;
    Object& object = *found->second;
    // The first damage adds the sign; later ones find it and only change its figures.
    auto* sign = object.Find<ItemSign>();
    (sign ? *sign : object.Add<ItemSign>(_world, e.item)).ShowHealth(e.left, e.max);
    object.Need<ItemMotion>().Shake();
    _effects->Burst("smoke", object.Position(), 0.5f);
}

// Takes the merging items out of the view's maps and lets them fly to one cell, where each
// destroys its object. The result of the merge is not made here but by its own ItemAppeared.
void BoardView::Show(const ItemsMerged& e, Moment& now) {
    const Vec2 at = PlaceOf(e.at);
    for (const MergedItem& merged : e.items) {
        const auto found = _items.find(merged.item);
        if (found == _items.end()) continue;
        Forget(merged.item);
        // The reference is taken before erase, which makes the iterator invalid; the object itself
        // lives on until its flight ends.
        Object& object = *found->second;
        _items.erase(found);
        object.Need<ItemTouch>().SetEnabled(false);
        object.Need<ItemView>().SetSorting(SortingLayer("LowerDrag"), 0);
        auto& motion = object.Need<ItemMotion>();
        motion.Calm();
        motion.LetGo();
        motion.Fly({.to = at,
                    .seconds = gathering,
                    .delay = now.delay,
                    .height = 0.12f,
                    .endSize = 0.55f,
                    .isHard = false,
                    .onEnd = [&object] { object.Destroy(); }});
    }
    // The flash, and whatever follows in the batch, waits for the items to meet. With two merges
    // in one batch the second gathers from 0.22 s to 0.44 s.
    now.delay += gathering;
    now.mergedAt = at;
    After(now.delay, [this, at, isBig = e.isBig, step = e.chainStep] {
        const float size = isBig ? 1.35f : 1;
        _effects->Flash(at, {1, 0.97f, 0.8f, 1}, 2.4f * size);
        _effects->Ring(at, gold, 1.5f * size);
        _effects->Burst("merge", at, size);
        if (isBig) {
            _effects->Ring(at, {1, 1, 1, 0.8f}, 2.4f, 0.1f);
            _camera.ShakeCamera(0.25f, 0.035f);
        }
        Ripple(at, isBig ? 0.16f : 0.1f, 0);
        auto& sounds = Service<GameSounds>();
        if (isBig)
            sounds.Play(GameSound::MergeFive);
        else
            sounds.PlayStep(GameSound::MergeThree, step);
    });
}

// The view sets the pace of a chain: the model is told to continue from here, 0.5 s after the
// current delay. Directly after one merge that is 0.72 s from the start of the batch. Without this
// call this step of the chain would not be continued from the view.
void BoardView::Show(const ChainWaits& e, Moment& now) {
    After(now.delay + nextLink, [this, merge = e.merge] { _world.merging.Continue(merge); });
}

void BoardView::Show(const ComboReached& e, Moment& now) {
    if (e.count < 2) return;
    // Set 0.8 higher, to stay clear of the numbers that Tell stacks from the cell upwards.
    _effects->Score(PlaceOf(e.at) + Vec2{0, 0.8f}, "x" + std::to_string(e.count), gold, now.delay);
}

// Cells start 0.05 s apart, but from the 31st on all start at 1.5 s, so a large area does not take
// ever longer. A light from another cell adds its flight, 0.45 s plus 0.05 s per unit of distance
// up to 8. The third cell, 4 units away, is thus reached after 0.1 + 0.65 = 0.75 s.
void BoardView::Show(const LandHealed& e, Moment& now) {
    const Vec2 place = PlaceOf(e.cell);
    float delay = now.delay + 0.05f * float(std::min(now.healed++, 30));
    if (e.from && *e.from != e.cell) {
        const float flight = 0.45f + 0.05f * std::min(8.f, Distance(PlaceOf(*e.from), place));
        After(delay, [this, from = PlaceOf(*e.from), place, flight] {
            _effects->Spark(from, place, flight, light);
        });
        delay += flight;
    }
    // Land that is healed only in part shows its progress and notes no waking time.
    if (!e.isAlive) {
        After(delay, [this, cell = e.cell] { ShowHealing(cell); });
        return;
    }
    // Noted at once, although the waking is seen later, so that the item's ItemWoke and the cell's
    // points can use the same time.
    now.wakes[{e.cell.X, e.cell.Y}] = delay;
    _ground->Wake(e.cell, delay);
    // The counter was raised above already, so 1 means the first cell of the batch, and the sound
    // is not repeated for the others.
    After(delay, [this, cell = e.cell, place, isFirst = now.healed == 1] {
        _effects->Burst("healing", place);
        _effects->Ring(place, living.WithAlpha(0.8f), 1.3f);
        Ripple(place, 0.09f, 0.05f);
        ShowKey(cell);
        if (isFirst) Service<Sounds>().Play("heal", {.volume = 0.8f, .minPitch = 0.97f, .maxPitch = 1.06f});
    });
}

void BoardView::Show(const LandDied& e, Moment&) {
    _ground->Refresh();
    _effects->Burst("smoke", PlaceOf(e.cell));
    // The item stays on its cell and is drawn anew, now that the land below it has changed.
    if (const BoardItem* item = _world.board.ItemAt(e.cell)) DrawLook(item->Id);
}

void BoardView::Show(const AllLandAlive&, Moment& now) {
    After(now.delay + 0.8f, [this] { allLandAlive(); });
}

// Blow gives the delay of each cell in the order of e.cells, and the loop below relies on that
// order. Ground, item, puff and key of a cell all follow its own delay.
void BoardView::Show(const CloudOpened& e, Moment& now) {
    _ground->Refresh();
    const std::vector<float> delays = _clouds->Blow(e);
    if (e.camera == Camera::Follows) _camera.MoveCamera(e.center);
    const bool isRich = HasRichEffects(); // else all of it is gone at once, in silence
    if (isRich) {
        _effects->Whirl(PlaceOf(e.center));
        const CloudLock lock = _world.clouds.LockOf(e.region);
        Service<GameSounds>().Play(lock == CloudLock::Key        ? GameSound::KeyCloudsRevealed
                                   : lock == CloudLock::Purchase ? GameSound::PremiumCloudsRevealed
                                                                 : GameSound::CloudsRevealed);
    }
    for (std::size_t i = 0; i < e.cells.size(); ++i) {
        const CellCoords cell = e.cells[i];
        // On a weak device the time is 0, so items and points at the cell do not wait for a cloud
        // that is gone at once.
        now.wakes[{cell.X, cell.Y}] = isRich ? delays[i] + 0.45f : 0;
        const BoardItem* item = _world.board.ItemAt(cell);
        // A large item is found at each cell that it covers. Comparing with its own cell lets it
        // grow once and not once per cell.
        if (item && item->Cell == cell) { // it grows as its cloud leaves
            DrawLook(item->Id);
            if (ItemMotion* motion = MotionOf(item->Id);
                isRich && motion && !motion->Need<ItemView>().IsHidden())
                motion->Appear(delays[i] + 0.35f);
        }
        After(delays[i] + 0.2f, [this, cell] { _effects->Burst("cloud_puff", PlaceOf(cell)); });
        After(delays[i] + 0.5f, [this, cell] { ShowKey(cell); });
    }
}

void BoardView::Show(const KeyUsed& e, Moment&) {
    const Vec2 place = PlaceOf(e.cell);
    // The key's object is destroyed and its entry erased together, so that no entry points to a
    // destroyed object.
    if (const auto key = _keys.find({e.cell.X, e.cell.Y}); key != _keys.end()) {
        key->second->Destroy();
        _keys.erase(key);
    }
    _effects->Burst("merge", place);
    _effects->Ring(place, gold, 2);
}

void BoardView::Show(const BubbleAppeared& e, Moment& now) {
    if (!_world.bubbles.Find(e.bubble)) return;
    Object& object = Owner().AddChild("Bubble");
    auto& view = object.Add<BubbleView>();
    // Entered at once, even if the bubble is shown later, so that BubbleChanged, BubblePopped and
    // items that come out of it can find it meanwhile.
    _bubbles[e.bubble] = &view;
    view.Show(_world, e.bubble);
    const Vec2 from = PlaceOf(e.from);
    object.SetActive(now.delay <= 0);
    After(now.delay, [&object, &view, from, life = Ref<Object>(object)] {
        // The bubble can pop before its delay is over. The Ref notices that its object is gone,
        // which the plain references cannot.
        if (!life) return;
        object.SetActive(true);
        view.FloatFrom(from);
        Service<Sounds>().Play("popup_open", {.volume = 0.4f, .minPitch = 1.2f, .maxPitch = 1.4f});
    });
}
void BoardView::Show(const BubbleChanged& e, Moment&) {
    if (const auto found = _bubbles.find(e.bubble); found != _bubbles.end()) found->second->RefreshItems();
}
void BoardView::Show(const BubblePopped& e, Moment&) {
    const auto found = _bubbles.find(e.bubble);
    if (found == _bubbles.end()) return;
    // Read before Pop, so that burst and ring appear where the bubble was, whatever happens to its
    // object.
    const Vec2 place = found->second->Owner().Position();
    found->second->Pop();
    _bubbles.erase(found);
    _effects->Burst("bubble_pop", place);
    _effects->Ring(place, {0.85f, 0.97f, 1, 0.9f}, 1.2f);
    Service<Sounds>().Play("popup_close", {.volume = 0.7f, .minPitch = 1.4f, .maxPitch = 1.6f});
}

void BoardView::Show(const GiftLaunched& e, Moment&) {
    auto& view = Owner().AddChild("Gift").Add<GiftView>();
    view.Show(_world, e.gift);
    _gifts[e.gift] = view;
}
void BoardView::Show(const GiftCaught& e, Moment&) {
    const auto found = _gifts.find(e.gift);
    if (found == _gifts.end()) return;
    // The view may have gone before the gift was caught. Then burst and vanishing are left out,
    // but the entry is still erased and the coin heard.
    if (found->second) {
        _effects->Burst("merge", found->second->Owner().Position());
        found->second->Vanish();
    }
    _gifts.erase(found);
    Service<Sounds>().Play("coin", {.volume = 0.6f, .minPitch = 1.2f, .maxPitch = 1.3f});
}

void BoardView::Show(const MoneyGiven& e, Moment& now) {
    // Only added up here; Tell shows the sum. Two gifts of 5 and 10 of one kind from the same cell
    // become a single "+15". Money without a cell is not shown on the board.
    if (e.from && e.amount > 0) now.money[{e.from->X, e.from->Y}][e.name] += e.amount;
}
void BoardView::Show(const PointsGiven& e, Moment& now) {
    if (e.points > 0) now.points[{e.at.X, e.at.Y}] += e.points;
}

void BoardView::Show(const Refused& e, Moment&) {
    if (ItemMotion* motion = MotionOf(e.item)) motion->Shake();
    Service<Sounds>().Play("error", {.volume = 0.5f});
    // No item to shake means that the lack of room concerns the board as a whole, so every bubble
    // on show reacts.
    if (e.why == Refusal::NoRoom && e.item == ItemId::None)
        for (const auto& [id, bubble] : _bubbles)
            bubble->Refuse();
}

// Something landed: the neighbours feel it, the farther the later.
void BoardView::Ripple(Vec2 center, float strength, float delay) {
    // Looks at the 5 by 5 cells around the middle. Strength is divided by the distance and the
    // delay grows with it: at strength 0.1 a direct neighbour hops by 0.1 after 0.05 s, one two
    // cells away by 0.05 after 0.1 s.
    constexpr int reach = 2;
    const CellCoords middle = CellAt(center);
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) {
            const BoardItem* item = _world.board.ItemAt({middle.X + x, middle.Y + y});
            // An item in the player's hand is left alone, and so is the middle cell, where the
            // thing that landed stands.
            if (!item || item->User == ItemUser::Hand || (x == 0 && y == 0)) continue;
            const float far = std::hypot(float(x), float(y));
            // The limit leaves out the four corners, at about 2.83, but keeps cells such as (2,
            // 1), at about 2.24, which makes the square roughly round.
            if (ItemMotion* motion = MotionOf(item->Id); motion && far < 2.6f)
                motion->Hop(strength / far, delay + 0.05f * far);
        }
}

} // namespace Purrfold
