// How printed stuff behaves. Each view keeps a copy.
#pragma once

namespace Purrfold {

struct PrintStuffOptions {
    bool hideCountIfSingle = false;
    bool asSeason = false;     // a tap tells about it as a part of the season
    bool asSeasonGold = false; // there it suggests the gold pass instead of the platinum one
    // Cards
    bool isFree = false, isSelected = false;
    float catScaleMult = 0; // of a cat's figure; 0: the view's own
};

} // namespace Purrfold
