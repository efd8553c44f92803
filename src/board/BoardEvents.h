// What happens on the board, as values, in the order in which a player would see it.
//
// The model has done everything before it tells: an event is for showing, and missing one loses nothing.
// Names are copied, because what an event speaks of may be gone.
//
//     world.board.Happened.Connect([](const BoardEvents& events) {
//         for (const BoardEvent& event : events) std::visit([](const auto& e) { Show(e); }, event);
//     });
#pragma once

#include "board/BoardItem.h"
#include "data/formats/MoneyName.h"

#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace Purrfold {

enum class BubbleId : std::uint32_t { None = 0 };
enum class MergeId : std::uint32_t { None = 0 };
enum class GiftId : std::uint32_t { None = 0 };

enum class Camera { Stays, Follows }; // to where it happens

// ---- Items

enum class ItemMove {
    Dropped,  // by the player
    Returned, // by the player, and refused: back to where it came from
    Pushed,   // out of the way of another one
};
struct ItemMoved {
    ItemId item;
    CellCoords from, to;
    ItemMove how;
};

enum class ItemEntry { Placed, Merged, Rewarded, FromBubble, Replaced };
struct ItemAppeared {
    ItemId item;
    std::string name;
    CellCoords cell;
    ItemEntry how;
    std::optional<CellCoords> from; // the cell from which it comes flying
    BubbleId bubble = BubbleId::None;
    bool isMeteorite = false; // it falls from the sky
    bool moveCamera = false;
};
struct ItemRemoved {
    ItemId item;
    std::string name;
    CellCoords cell;
    ItemRemoveSource source;
};
// The ground under it came to life or lost its cloud: it can be used now.
struct ItemWoke {
    ItemId item;
    CellCoords cell;
};

// A bag of money took more into it.
struct ItemFilled {
    ItemId item;
    CellCoords cell;
    int amount;
};
struct ItemDamaged {
    ItemId item;
    int left, max; // its health
};

// ---- Merging

struct MergedItem {
    ItemId item;
    std::string name;
    CellCoords from;
    ItemRemoveSource source;
};
// These flew together to the cell and are gone. What they became appears in the events that follow.
struct ItemsMerged {
    MergeId merge; // all merges of one drop share it
    std::vector<MergedItem> items;
    CellCoords at;
    int chainStep; // 0: the drop itself, then 1, 2...
    bool isBig;    // of five or more
};
// The new items can merge on. Call `Merging::Continue(merge)` when it is time to see it.
struct ChainWaits {
    MergeId merge;
    CellCoords at;
};
struct ComboReached {
    int count;
    CellCoords at;
};

// ---- Land and clouds

struct LandHealed {
    CellCoords cell;
    int points, left;               // healed now, and still to heal
    std::optional<CellCoords> from; // where the healing comes flying from
    bool isAlive;                   // nothing is left to heal
};
struct LandDied {
    CellCoords cell;
};
struct AllLandAlive {}; // the last dead cell was healed
struct CloudOpened {
    int region;
    CellCoords center;
    std::vector<CellCoords> cells;
    std::vector<CellCoords> border; // cells around it, whose edges look different now
    Camera camera = Camera::Stays;
};
struct KeyUsed {
    CellCoords cell;
    int group;
};

// ---- Bubbles

struct BubbleAppeared {
    BubbleId bubble;
    CellCoords from; // it floats from there to the position in its state
};
struct BubbleChanged { // some of its items found room
    BubbleId bubble;
};
struct BubblePopped {
    BubbleId bubble;
};

// ---- Gifts that fly past

struct GiftLaunched {
    GiftId gift;
};
struct GiftCaught {
    GiftId gift;
};

// ---- What the player gets

struct MoneyGiven {
    MoneyName name;
    int amount;
    std::optional<CellCoords> from;
};
struct PointsGiven {
    int points;
    CellCoords at;
};
// The wallet was full: the rest became points.
struct MoneyBecamePoints {
    MoneyName name;
    int points;
};

// ---- What could not be done, and why

enum class Refusal {
    None,
    NoItem, // it is not on the board any more
    Busy,   // somebody else uses it
    NotDraggable,
    OnDeadLand, // or under a cloud
    LevelFinished,
    HandIsFull,
    NoPlace,       // the cells below are dead, clouded or taken by what cannot be moved
    WrongKey,      // the cell waits for another item
    NoRoom,        // the board is full
    NoMergePoints, // the level is lost
    NotForSale,
    NoNextItem,
    NotEnoughMoney,
    NotEnoughStars,
    NobodySleeps, // in this house
    NotReady,     // its reward is cooling down
    WalletIsFull,
    TooManyStones, // the wallet is full of them
    NothingToGive,
};
struct Refused {
    Refusal why;
    ItemId item = ItemId::None;
    std::optional<CellCoords> cell;
};

using BoardEvent =
    std::variant<ItemMoved, ItemAppeared, ItemRemoved, ItemWoke, ItemFilled, ItemDamaged, ItemsMerged,
                 ChainWaits, ComboReached, LandHealed, LandDied, AllLandAlive, CloudOpened, KeyUsed,
                 BubbleAppeared, BubbleChanged, BubblePopped, GiftLaunched, GiftCaught, MoneyGiven,
                 PointsGiven, MoneyBecamePoints, Refused>;
using BoardEvents = std::vector<BoardEvent>;

} // namespace Purrfold
