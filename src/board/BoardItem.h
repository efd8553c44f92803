// One thing that stands on the board.
#pragma once

#include "data/RewardOptions.h"

#include <array>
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

// What cats and automergers come to do. Each job of an item has one worker at most: the others look
// elsewhere.
enum class ItemJob { Collect, Build, Merge };

struct BoardItem {
    ItemId Id = ItemId::None;
    std::shared_ptr<ItemState> State; // what is saved of it
    const ItemData* Data = nullptr;   // its catalogue record
    CellCoords Cell;                  // the top left one of those that it covers
    ItemUser User = ItemUser::Nobody;
    std::array<std::int64_t, 3> Workers{}; // by job: the identifier of the unit; 0 is nobody

    const std::string& Name() const;
    int Width() const;
    int Height() const;
    bool CanInteract() const { return User == ItemUser::Nobody; }
    std::int64_t WorkerOf(ItemJob job) const { return Workers[std::size_t(job)]; }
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
