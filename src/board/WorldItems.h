// What the player does with single items, apart from dragging them: tap, sell, upgrade.
#pragma once

#include "board/BoardEvents.h"

namespace Purrfold {

class World;
struct ItemData;

// What a tap came to. Where it names a window, the view opens it.
enum class TapResult {
    Refused, // see the event
    Selected,
    NeedsConfirmation, // call again with Confirmed::Yes
    RewardGiven,
    OpenUpgrade,
    OpenCatHouse,
    OpenAviary,
};
enum class Confirmed { No, Yes };

class WorldItems {
public:
    explicit WorldItems(World& world) : _world(world) {}

    TapResult Tap(ItemId item, Confirmed confirmed = Confirmed::No);
    Refusal CanTap(ItemId item) const;
    bool IsRewardReady(ItemId item) const; // the marker on the item

    Refusal CanSell(ItemId item) const;
    Refusal Sell(ItemId item); // in the camp for money
    Refusal CanUpgrade(ItemId item) const;
    Refusal Upgrade(ItemId item);
    Refusal Build(ItemId item);
    // Another item in its place; into a bubble when it is too large. None when it went there.
    ItemId Replace(ItemId item, const ItemData& next);

private:
    World& _world;
};

} // namespace Purrfold
