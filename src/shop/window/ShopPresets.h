// What costs real money, or a film.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/scene/Component.h"

#include <optional>

namespace Purrfold {

struct PresetData;
class PurchaseButton;

class ShopPreset final : public Component {
public:
    void SetPreset(const PresetData& preset);

private:
    void UpdateView();
    const PresetData* _preset = nullptr;
    PurchaseButton* _buy = nullptr;
};

// Shows while a film can be watched.
class ShopAdPreset final : public Component {
public:
    void OnStarted() override;
};

// A film, and all products that the player can still buy here; first the packs of the currency that he wants.
void FillWithPresets(Object& list, std::optional<MoneyName> wanted);

} // namespace Purrfold
