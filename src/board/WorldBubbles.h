// Bubbles: they hold what finds no room on the board, until the player taps them.
//
// A bubble's X and Y are cells from the board's top left, fractions included; the view turns them into its
// own space.
#pragma once

#include "board/BoardEvents.h"
#include "engine/base/Signal.h"
#include "state/board/BubbleState.h"

#include <map>
#include <memory>

namespace Purrfold {

class World;
struct ItemData;

class WorldBubbles {
public:
    explicit WorldBubbles(World& world); // takes up the saved ones

    const BubbleState* Find(BubbleId bubble) const;
    const std::map<BubbleId, std::shared_ptr<BubbleState>>& All() const {
        return _bubbles;
    } // later ones lie on top
    Signal<const BubbleState&> OnBubbleAdded, OnBubbleRemoved;

    BubbleId Create(CellCoords from, std::vector<BubbleItemData> items,
                    BubbleColor color = BubbleColor::DEFAULT);
    BubbleId Create(CellCoords from, ItemId item); // takes the item off the board
    // Near the level's centre.
    BubbleId CreateAtInitialPosition(std::vector<BubbleItemData> items,
                                     BubbleColor color = BubbleColor::DEFAULT);

    void Drag(BubbleId bubble, float x, float y);
    // Releases its items in order, each to the nearest room, until there is none.
    Refusal Tap(BubbleId bubble);

    // The items in bubbles that belong to the cats' collection.
    std::vector<const ItemData*>
    GetCatCollectionItems(const std::vector<std::string>& excludeTags = {}) const;

private:
    std::size_t MostAtOnce(std::size_t held) const;
    bool Release(BubbleId bubble, const BubbleItemData& entry, CellCoords below); // false: no room

    World& _world;
    std::map<BubbleId, std::shared_ptr<BubbleState>> _bubbles;
    std::uint32_t _lastBubble = 0;
};

} // namespace Purrfold
