// What costs real money, or a film.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

struct PresetData;

class ShopPreset final : public Component {
public:
    void SetPreset(const PresetData& preset);

private:
    void UpdateView();
    const PresetData* _preset = nullptr;
};

// Shows while a film can be watched.
class ShopAdPreset final : public Component {
public:
    void OnStarted() override;
};

// The film first, then all products that the player can still buy here.
void FillWithPresets(Object& list);

} // namespace Purrfold
