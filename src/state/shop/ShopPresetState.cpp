/*
 * Remembers store products by preset number and fetches their data from the loader at each
 * question.
 */
#include "state/shop/ShopPresetState.h"

#include "data/catalogue/PresetsLoader.h"

namespace Purrfold {

const PresetData* ShopPresetState::Preset() const {
    return PresetsLoader::Instance().Get(PresetID);
}

const ShopPresetState& ShopPresetStateList::Get(int presetId) {
    // Asking for an unknown number adds it, so a mere look can make the list grow.
    if (!Contains(presetId)) Add(presetId, {presetId});
    return At(presetId);
}

int ShopPresetStateList::ActiveCount() const {
    return int(std::count_if(begin(), end(), [](const auto& entry) {
        const PresetData* preset = entry.second.Preset();
        return preset && preset->InLimit();
    }));
}

} // namespace Purrfold
