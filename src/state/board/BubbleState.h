// A bubble with items that found no room on the board.
#pragma once

#include "data/RewardOptions.h"

#include <cstdint>

namespace Purrfold {

struct BubbleItemData {
    std::string Name;
    int Amount = 0;
    std::int64_t ItemId = 0; // the item that it was before; 0: a new one

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a("Amount", Amount);
        a("ItemId", ItemId);
    }
};

struct BubbleState {
    std::vector<BubbleItemData> Items;
    float X = 0, Y = 0, Z = 0;
    Purrfold::BubbleColor BubbleColor = Purrfold::BubbleColor::DEFAULT;

    template <class Archive> void Fields(Archive& a);
};

} // namespace Purrfold
