// One entry of a reward row.
#pragma once

#include "data/formats/StuffBase.h"

namespace Purrfold {

struct Sprite;

enum class StuffRowItemTypes { Image = 1, Text = 2, UpgradeBonus = 3, QuestReward = 4 };

struct StuffRowItem {
    StuffPointer Stuff;
    StuffRowItemTypes ItemType{};
    const Sprite* ItemImage = nullptr;
    std::string CatSkeletonData; // a cat's figure in place of the picture
    std::string ItemText;
    int ItemCount = 0;
};

} // namespace Purrfold
