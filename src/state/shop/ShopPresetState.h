// The store products that the player has met.
#pragma once

#include "framework/observe/EntityDictionary.h"

namespace Purrfold {

struct PresetData;

struct ShopPresetState {
    int PresetID = 0;
    const PresetData* Preset() const;
    template <class Archive> void Fields(Archive& a) { a("PresetID", PresetID); }
};

class ShopPresetStateList : public EntityDictionary<int, ShopPresetState> {
public:
    const ShopPresetState& Get(int presetId); // made at first use
    int ActiveCount() const;                  // those that can still be bought
};

} // namespace Purrfold
