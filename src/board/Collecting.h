// Work for cats on items: what they carry away from bushes and trees, how these wear down and recover, and
// the player's wish that a cat may come.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Signal.h"

#include <list>

namespace Purrfold {

class World;

class Collecting {
public:
    explicit Collecting(World& world);

    bool CanCollect(const BoardItem& item) const;
    bool CanBuild(const BoardItem& item) const;
    // Ends one collection. What is no item is given at once; the item, if any, is the collector's to carry:
    // it is saved, but lies nowhere.
    std::shared_ptr<ItemState> FinishCollect(ItemId item);

    // The player's double tap: sends a cat, or hurries the one that works here.
    void RequestWork(ItemId item);
    // Asked for while nobody had time; cats look here first.
    std::list<ItemId> WantedItems;

private:
    const ItemData* DrawLoot(const BoardItem& item) const;
    void WearDown(const BoardItem& item);
    void StartRestoreDurability(const BoardItem& item);

    World& _world;
    Connection _awakening, _removing;
};

} // namespace Purrfold
