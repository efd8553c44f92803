// Where on the board a moving hand should point so that the player gets on. Works out the moves that a hint's
// mark leaves open.
#pragma once

#include "board/CloudRegions.h"
#include "data/catalogue/QuestData.h"

#include <optional>

namespace Purrfold {

class World;

// In cells from the board's top left; (0, 0) is the middle of the first cell.
struct HintSpot {
    SignPlace from;
    std::optional<SignPlace> to; // the hand drags something there; else it taps
    bool isBubble = false;
};

// The mark's target is an item by name; "clouds" for a cloud that can be opened, "key_cloud" or "gold_cloud"
// for one that needs a key or a purchase; "wood_1_bubble" for a bubble that lets out wood_1, or where that
// lies once it is out; or "land" for whatever wakes most grey land. None while there is nothing to point at.
//
// A swipe with a cell leads there. One without leads to the next merge on the way to more of the target: of
// the item itself, or of what it is made of.
//
// On a full board what would need room gives way to any merge that makes some.
std::optional<HintSpot> FindHintSpot(const World& world, const QuestMark& mark);

} // namespace Purrfold
