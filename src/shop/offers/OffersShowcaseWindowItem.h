// The card of one offer in a showcase: what it gives and where that goes, how often it can be bought, its
// price.
#pragma once

#include "data/catalogue/OfferData.h"
#include "data/formats/StuffBase.h"
#include "engine/scene/Component.h"
#include "state/offers/OffersShowcaseState.h"

namespace Purrfold {

struct PresetData;

struct OffersShowcaseItemData {
    const SpecialOfferData* OfferData = nullptr;
    const OffersShowcaseState* ShowcaseState = nullptr;

    const PresetData& Preset() const { return *OfferData->Preset(); }
    int PurchaseCount() const { return ShowcaseState->TryGetPurchasesCount(OfferData->Name).value_or(0); }
    int PurchaseLimit() const; // 0 or less: none
    bool IsSoldOut() const { return PurchaseLimit() > 0 && PurchaseCount() >= PurchaseLimit(); }
};
// Those that the tables know, in the showcase's order.
std::vector<OffersShowcaseItemData> GetOffers(const OffersShowcaseState& showcase);

class OffersShowcaseWindowItem final : public Component {
public:
    void Show(const OffersShowcaseItemData& data);
    const OffersShowcaseItemData& Data() const { return _data; }
    void ValidateData(); // after a purchase

private:
    void ShowRewards();

    OffersShowcaseItemData _data;
};

} // namespace Purrfold
