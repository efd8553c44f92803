// A cat or thing in the cats' book, with a button that merges it with its like.
#pragma once

#include "engine/scene/Component.h"

#include <functional>
#include <memory>

namespace Purrfold {

struct CatEntry;
class ShopSlotState;

class CatCard final : public Component {
public:
    // `mergeSize` 0 shows no button.
    void Show(const CatEntry& entry, int mergeSize);
    // In place of a cat: the shop's own card. `onBought` hears of a sale.
    void ShowOffer(std::shared_ptr<ShopSlotState> slot, std::function<void()> onBought);
    void Welcome(); // it has just come of a merge

    std::function<void()> onMerge, onTap;
    void OnCreated() override;

private:
    void ShowParts(bool shown); // of a cat's card
    Object* _offer = nullptr;
};

// A family's tab.
class CatTab final : public Component {
public:
    std::function<void()> onTap;
    void OnCreated() override;
};

} // namespace Purrfold
