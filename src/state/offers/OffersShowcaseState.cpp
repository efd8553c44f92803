/*
 * Turns a showcase's name, start time and purchase counters into answers about its end and what is
 * left in it, and into chain bonuses when it closes or sells something. The state keeps no table
 * data: Proto looks the showcase up by Name at every call, so its readers handle a name that the
 * table does not know. Both ProceedRemove overloads ask FindPending what bonus the chain still has
 * to come, compare prices through PriceOf, and go to the player's chain list when that bonus need
 * not stay.
 */
#include "state/offers/OffersShowcaseState.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/ShopData.h"
#include "state/Clock.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferState.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// An offer without a preset counts as 0, so it never beats one with a price above that.
double PriceOf(const SpecialOfferData& offer) {
    const PresetData* preset = offer.Preset();
    return preset ? preset->Price : 0;
}

// The chain's bonus that is still to come, and the offer that it is for.
struct PendingBonus {
    const SpecialOfferData* offer = nullptr;
    ChainBonusType type{};
};
// The offer is null when the chain has no entry, when its reward was given, or when the table does
// not know the offer. Callers read null as nothing to keep, so a new bonus may take its place.
PendingBonus FindPending(const std::string& chain) {
    const auto* found = Player().SpecialOfferChain.Find(chain);
    if (!found || (*found)->RewardGiven) return {};
    return {SpecialOfferLoader::Instance().Get((*found)->OfferName), (*found)->BonusType};
}

} // namespace

OffersShowcaseState::OffersShowcaseState(const OffersShowcaseData& showcase) {
    Name = showcase.Id;
    CreateTime = NowSeconds();
}

const OffersShowcaseData* OffersShowcaseState::Proto() const {
    return OffersShowcaseLoader::Instance().Get(Name);
}

std::int64_t OffersShowcaseState::EndTimestamp() const {
    const OffersShowcaseData* proto = Proto();
    // Created at 1000 with a Duration of 600 it ends at 1600. A Duration below 1 gives 0, which
    // IsExpired reads as no end.
    return proto && proto->Duration >= 1 ? CreateTime + proto->Duration : 0;
}

bool OffersShowcaseState::IsInActivePeriod() const {
    // Both ends are strict: created at 1000 and ending at 1600, it is active from 1001 to 1599.
    return CreateTime < NowSeconds() && !IsExpired();
}

std::vector<const SpecialOfferData*> OffersShowcaseState::Offers() const {
    std::vector<const SpecialOfferData*> offers;
    if (const OffersShowcaseData* proto = Proto())
        for (const std::string& name : proto->OffersIds)
            if (const auto* offer = SpecialOfferLoader::Instance().Get(name)) offers.push_back(offer);
    return offers;
}

bool OffersShowcaseState::HasOffer(const std::string& name) const {
    const OffersShowcaseData* proto = Proto();
    return proto && std::ranges::find(proto->OffersIds, name) != proto->OffersIds.end();
}

bool OffersShowcaseState::IsBought() const {
    const OffersShowcaseData* proto = Proto();
    if (!proto) return false;
    // The cap counts purchases of all its offers together; 0 or less means no cap.
    if (proto->AvailPurcahessCount > 0 && TotalPurchasesCountInShowcase >= proto->AvailPurcahessCount)
        return true;
    // One offer without a positive limit keeps the showcase open. An offer that was never bought
    // counts as 0 purchases.
    return std::ranges::all_of(Offers(), [&](const SpecialOfferData* offer) {
        const PresetData* preset = offer->Preset();
        return preset && preset->Limit > 0 && TryGetPurchasesCount(offer->Name).value_or(0) >= preset->Limit;
    });
}

int OffersShowcaseState::IncrementOfferPurchasesCount(const std::string& offerName) {
    // A name not yet in the map starts at 0, so its first purchase returns 1. Both counters change
    // before the event, so listeners see them agree.
    const int count = ++PurchasesCountByOfferId[offerName];
    ++TotalPurchasesCountInShowcase;
    StateChangedEvent(*this);
    return count;
}

std::optional<int> OffersShowcaseState::TryGetPurchasesCount(const std::string& offerName) const {
    const auto found = PurchasesCountByOfferId.find(offerName);
    return found == PurchasesCountByOfferId.end() ? std::nullopt : std::optional(found->second);
}

// The _closed flag is saved, so a second call does nothing even after a reload. Without it, a
// repeat after the bonus was paid would find nothing pending and begin another.
void OffersShowcaseState::ProceedRemove() {
    // The tray closes an expired showcase anew at each start.
    if (std::exchange(_closed, true)) return;
    auto& player = Player();
    std::shared_ptr<OffersShowcaseState> self; // lives to the end of this call
    // It leaves the list when the table no longer knows it or its start is still ahead; otherwise
    // it stays there, marked as closed. The list may hold the last pointer, and the code below
    // still reads Name, hence the copy in self.
    if (const OffersShowcaseData* proto = Proto(); !proto || proto->DateToStart > Now())
        if (const auto* held =
                player.OffersShowcaseStates->Find([&](const auto& s) { return s.get() == this; })) {
            self = *held;
            player.OffersShowcaseStates->Remove(self);
        }

    std::map<std::string, const SpecialOfferData*> dearest; // by chain
    // Only offers with a reward for ending compete. With prices 5, 10 and 10 in one chain the
    // first 10 wins, because an equal price does not replace it.
    for (const SpecialOfferData* offer : Offers()) {
        if (offer->ChainName.empty() || !offer->BonusEndReward) continue;
        const SpecialOfferData*& best = dearest[offer->ChainName];
        if (!best || PriceOf(*offer) > PriceOf(*best)) best = offer;
    }
    for (const auto& [chain, offer] : dearest) {
        const PendingBonus pending = FindPending(chain);
        // Take 10 as the dearest price here. A pending bonus for an offer at 20 stays and one for
        // another offer at 5 gives way, unless that one was bought from this showcase. A bonus
        // already pending for the same offer is left as it is.
        const bool stays =
            pending.offer && ((pending.type == ChainBonusType::BUY && HasOffer(pending.offer->Name)) ||
                              pending.offer == offer || PriceOf(*pending.offer) > PriceOf(*offer));
        if (!stays) player.UpdateSpecialOfferChainList(SpecialOfferState(offer->Name), ChainBonusType::END);
    }
}

// Neither counts the purchase nor closes the showcase. The pending bonus stays only if its offer
// is in this showcase and strictly dearer: buying at 10 after 20 keeps the bonus of the 20, while
// buying at 20 after 10 replaces it.
void OffersShowcaseState::ProceedRemove(const SpecialOfferData& offer) {
    if (offer.ChainName.empty() || !offer.BonusBuyReward) return;
    const PendingBonus pending = FindPending(offer.ChainName);
    const bool stays =
        pending.offer && HasOffer(pending.offer->Name) && PriceOf(*pending.offer) > PriceOf(offer);
    if (!stays) Player().UpdateSpecialOfferChainList(SpecialOfferState(offer.Name), ChainBonusType::BUY);
}

} // namespace Purrfold
