// Shows a board in play and hears what the player does to it. Start here.
//
// The model has always finished what is shown: each of its events only starts a movement. Windows and
// counters hang on the signals.
#pragma once

#include "board/BoardEvents.h"
#include "board/WorldItems.h"
#include "board/view/BoardEffects.h"
#include "board/view/DurabilityScale.h"
#include "board/view/ItemMotion.h"
#include "engine/base/Random.h"
#include "engine/input/Pointers.h"

#include <deque>
#include <memory>
#include <unordered_map>

namespace Purrfold {

class BubbleView;
class CloudsView;
class GiftView;
class GroundView;
class HandView;
class World;
class WorldZoomDrag;
enum class CloudTap;

class BoardView final : public Component, public WorldPicker, public IGlide {
public:
    BoardView(World& world, WorldZoomDrag& camera)
        : _world(world)
        , _camera(camera) {}

    // For the interface
    Signal<ItemId, TapResult> itemTapped;   // what the tap asks to open
    Signal<int, CloudTap> cloudTapped;      // a region that did not open
    Signal<CellCoords> superDeadLandTapped; // it wakes only for a merge on it
    Signal<> allLandAlive;                  // and seen to be
    Signal<> cloudsLeave;                   // begins now, before the player's eyes

    World& GetWorld() const { return _world; }
    WorldZoomDrag& Camera() const { return _camera; }
    HandView& Hand() const { return *_hand; }
    ItemMotion* MotionOf(ItemId item) const;
    BoardEffects& Effects() { return *_effects; }

    ItemId Selected() const { return _selected; }
    void Select(ItemId item);
    void Deselect() { Select(ItemId::None); }
    void HideFrame() { Frame(ItemId::None); } // what was chosen is still told about

    void TapItem(ItemId item, Confirmed confirmed = Confirmed::No);
    void TapGround(Vec2 place);
    void TapCloud(int region, CellCoords cell);

    Object* PickObject(Vec2 framePoint) override;
    // Before all who live here: bubbles, flying gifts, signs.
    Object* FloatingAt(Vec2 place) const;
    bool IsThingAt(Vec2 place) const; // that is awake
    bool StopGliding() override;
    void OnCreated() override;
    void OnUpdate() override;

private:
    struct Moment; // how far the story of one batch of events has come
    void Tell(const BoardEvents& events);
    void Show(const ItemMoved& e, Moment& now);
    void Show(const ItemAppeared& e, Moment& now);
    void Show(const ItemRemoved& e, Moment& now);
    void Show(const ItemWoke& e, Moment& now);
    void Show(const ItemFilled& e, Moment& now);
    void Show(const ItemDamaged& e, Moment& now);
    void Show(const ItemsMerged& e, Moment& now);
    void Show(const ChainWaits& e, Moment& now);
    void Show(const ComboReached& e, Moment& now);
    void Show(const LandHealed& e, Moment& now);
    void Show(const LandDied& e, Moment& now);
    void Show(const AllLandAlive& e, Moment& now);
    void Show(const CloudOpened& e, Moment& now);
    void Show(const KeyUsed& e, Moment& now);
    void Show(const BubbleAppeared& e, Moment& now);
    void Show(const BubbleChanged& e, Moment& now);
    void Show(const BubblePopped& e, Moment& now);
    void Show(const GiftLaunched& e, Moment& now);
    void Show(const GiftCaught& e, Moment& now);
    void Show(const MoneyGiven& e, Moment& now);
    void Show(const PointsGiven& e, Moment& now);
    void Show(const MoneyBecamePoints&, Moment&) {}
    void Show(const Refused& e, Moment& now);

    void After(float seconds, std::function<void()> action);
    void Frame(ItemId item);
    Object& AddItem(const BoardItem& item);
    void DrawLook(ItemId item);
    void Settle(ItemId item); // into the drawing order of its cell
    void Ripple(Vec2 center, float strength, float delay);
    void Beckon(); // something that waits for a tap stirs
    void ShowHealing(CellCoords cell);
    void ShowKey(CellCoords cell);
    void AskForTap(ItemId item);
    void EndQuestion();
    void Forget(ItemId item); // it is gone: neither chosen nor asked about any more

    World& _world;
    WorldZoomDrag& _camera;
    GroundView* _ground = nullptr;
    CloudsView* _clouds = nullptr;
    HandView* _hand = nullptr;
    Object* _itemsRoot = nullptr;
    std::unique_ptr<BoardEffects> _effects;
    std::unordered_map<ItemId, Object*> _items;
    std::map<BubbleId, BubbleView*> _bubbles;
    std::map<std::pair<int, int>, Object*> _keys;
    std::map<GiftId, Ref<GiftView>> _gifts;
    std::deque<BoardEvents> _unseen; // clouds wait until nothing hides the board
    Ref<Object> _question;           // above the item whose tap must be confirmed
    ItemId _questioned = ItemId::None;
    Ref<Object> _selection;
    ItemId _selected = ItemId::None;
    double _lastSelected = -1; // game seconds
    Random _random;            // its own: looks never disturb the game's chance
};

// On each item: tells the board view what fingers do to it.
class ItemTouch final : public Component,
                        public IPointerDown,
                        public IPointerClick,
                        public IBeginDrag,
                        public IDrag,
                        public IEndDrag {
public:
    void SetItem(BoardView& board, ItemId item) {
        _board = &board;
        _item = item;
    }
    void OnPointerDown(const Touch& touch) override;
    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;

private:
    BoardView* _board = nullptr;
    ItemId _item = ItemId::None;
    bool _isPanning = false; // it cannot be carried: the finger moves the board instead
};

// The mark that confirms a tap.
class TapConfirm final : public Component, public IPointerClick {
public:
    TapConfirm(BoardView& board, ItemId item)
        : _board(board)
        , _item(item) {}
    void OnPointerClick(const Touch&) override { _board.TapItem(_item, Confirmed::Yes); }

private:
    BoardView& _board;
    ItemId _item;
};

// On the sign of a cloud, which may lie beside it.
class CloudTouch final : public Component, public IPointerClick {
public:
    CloudTouch(BoardView& board, int region)
        : _board(board)
        , _region(region) {}
    void OnPointerClick(const Touch&) override;

private:
    BoardView& _board;
    int _region;
};

// The rest of the board: taps on land and clouds, and the camera below the finger.
class GroundTouch final : public Component,
                          public IPointerClick,
                          public IBeginDrag,
                          public IDrag,
                          public IEndDrag {
public:
    explicit GroundTouch(BoardView& board)
        : _board(board) {}
    void OnPointerClick(const Touch& touch) override;
    void OnBeginDrag(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnEndDrag(const Touch& touch) override;

private:
    BoardView& _board;
};

} // namespace Purrfold
