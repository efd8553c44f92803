// The clouds over the board. Each connected one opens as a whole: by cat power, by a purchase or by a key.
#pragma once

#include "board/BoardEvents.h"
#include "engine/base/Math.h"
#include "state/board/CloudRegion.h"

namespace Purrfold {

class World;

enum class CloudLock { CatPower, Purchase, Key };

// What a tap on a cloud leads to; the view opens the window.
enum class CloudTap {
    Opened,
    OfferPurchase,   // of the region's preset
    PurchasesAreOff, // in the player's settings
    NeedsKey,        // see KeyOf
    NeedsCatPower,
    Gone,
};

class Clouds {
public:
    explicit Clouds(World& world);

    // By index; an opened one keeps its place and has no cells.
    const std::vector<CloudRegion>& Regions() const;
    int RegionAt(CellCoords cell) const; // -1: no cloud there
    std::vector<CellCoords> CellsOf(int region) const;
    CloudLock LockOf(int region) const;
    // Where its sign stands, in cells from the board's top left; (0, 0) is the middle of the first cell.
    Vec2 SignOf(int region) const;
    bool IsSignVisible(int region) const;
    std::string KeyOf(int group) const; // the item that opens the group; empty when the board has no such key

    bool CanOpen(int region) const;
    CloudTap Tap(int region);
    void Open(int region);
    // The item that a cell waits for lies on it now.
    void UseKey(CellCoords cell);

private:
    World& _world;
};

} // namespace Purrfold
