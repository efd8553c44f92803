// The clouds over the board. Each connected one opens as a whole: by cat power, by a purchase or by a key.
#pragma once

#include "board/BoardEvents.h"
#include "board/CloudRegions.h"

namespace Purrfold {

class World;

enum class CloudLock { CatPower, Purchase, Key };

// What a tap on a cloud leads to; where it names a window, the view opens it.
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
    SignPlace SignOf(int region) const;
    bool IsSignVisible(int region) const; // not while the player is far from opening it
    std::string KeyOf(int group) const; // the item that opens the group; empty when the board has no such key
    int LockedBy(int group) const;      // the first region that its key opens; -1: none any more

    bool CanOpen(int region) const;
    CloudTap Tap(int region);
    void Open(int region, Camera camera = Camera::Stays);
    void OpenBought(); // islands that the player paid for while the board was not shown
    // The item that a cell waits for lies on it now.
    void UseKey(CellCoords cell);

private:
    bool IsOpen(int region) const;
    void Reveal(int region, Camera camera = Camera::Stays);
    void WakeAll(const std::vector<CellCoords>& bought);

    World& _world;
};

} // namespace Purrfold
