// A window of several offers that the player may open for a while, and what was bought in it.
#pragma once

#include "data/catalogue/OfferData.h"
#include "engine/base/Signal.h"
#include "state/offers/ISpecialOfferState.h"
#include "state/save/Json.h"

#include <map>

namespace Purrfold {

class OffersShowcaseState final : public ISpecialOfferState {
public:
    OffersShowcaseState() = default; // to be read
    explicit OffersShowcaseState(const OffersShowcaseData& showcase);

    std::map<std::string, int> PurchasesCountByOfferId;
    int TotalPurchasesCountInShowcase = 0;
    Signal<const OffersShowcaseState&> StateChangedEvent;

    const OffersShowcaseData* Proto() const;
    std::int64_t EndTimestamp() const override;
    bool IsInActivePeriod() const override;
    bool IsBought() const; // nothing in it can be bought any more

    int IncrementOfferPurchasesCount(const std::string& offerName); // the new count
    std::optional<int> TryGetPurchasesCount(const std::string& offerName) const;

    // The showcase closes: the dearest offer of each chain in it leaves its bonus for letting it end. A dated
    // showcase stays among the player's, so that its date does not bring it back.
    void ProceedRemove() override;
    // One of its offers was bought.
    void ProceedRemove(const SpecialOfferData& offer);

    std::vector<const SpecialOfferData*> Offers() const; // that the tables know

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a.Past("CreateTime", CreateTime);
        a("PurchasesCountByOfferId", PurchasesCountByOfferId);
        a("TotalPurchasesCountInShowcase", TotalPurchasesCountInShowcase);
        a("Closed", _closed);
    }

private:
    bool HasOffer(const std::string& name) const;

    bool _closed = false;
};

} // namespace Purrfold
