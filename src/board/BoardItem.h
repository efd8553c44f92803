// One thing that stands on the board.
#pragma once

#include "data/RewardOptions.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Purrfold {

struct ItemData;
struct ItemState;

// Known by it for as long as it stands on this board; another number after a bubble or a reload.
enum class ItemId : std::uint32_t { None = 0 };

// Who keeps an item from merging, moving and being tapped.
enum class ItemUser { Nobody, Hand, Agent };

struct BoardItem {
    ItemId Id = ItemId::None;
    std::shared_ptr<ItemState> State; // what is saved of it
    const ItemData* Data = nullptr;   // its catalogue record
    CellCoords Cell;                  // the top left one of those that it covers
    ItemUser User = ItemUser::Nobody;

    const std::string& Name() const;
    int Width() const;
    int Height() const;
    bool CanInteract() const { return User == ItemUser::Nobody; }
};

// Why an item leaves the board. It decides what the quests hear.
enum class ItemRemoveSource {
    TIMEOUT,
    REWARDGIVEN,
    COLLECT,
    SOLD,
    MERGE,
    DEADMERGE,
    BUBBLED,
    UPGRADE,
    DESTROYBYCAT,
    DESTROYBYENEMY,
};

} // namespace Purrfold
