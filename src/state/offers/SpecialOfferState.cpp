/*
 * Works out when an offer ends and settles what happens once it goes. TimeToLive prefers the
 * offer's own seconds to the table's, EndTimestamp turns them into a moment, and IsExpired
 * compares that with the clock. ProceedRemove tells bought from ended by the player's list of
 * given names, so a purchase must be entered there first.
 */
#include "state/offers/SpecialOfferState.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/catalogue/ShopData.h"
#include "state/Clock.h"
#include "state/money/BoughtCloudRegions.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

SpecialOfferState::SpecialOfferState(std::string name) {
    Name = std::move(name);
    CreateTime = NowSeconds();
    // Until now _timeToLive is AsInTable, so this copies the table's value, or 0 for an unknown
    // name, and later changes to the table do not reach this offer. Name has to be set before it.
    _timeToLive = TimeToLive();
    ExpireTimestamp = CreateTime + _timeToLive;
}

const SpecialOfferData* SpecialOfferState::Proto() const {
    return SpecialOfferLoader::Instance().Get(Name);
}

int SpecialOfferState::TimeToLive() const {
    if (_timeToLive != AsInTable) return _timeToLive;
    const SpecialOfferData* proto = Proto();
    return proto ? proto->TimeToLive : 0;
}

// An end of 0 means it stays; the end second itself already counts as expired.
bool ISpecialOfferState::IsExpired() const {
    const std::int64_t end = EndTimestamp();
    return end > 0 && NowSeconds() >= end;
}

std::int64_t SpecialOfferState::EndTimestamp() const {
    const int seconds = TimeToLive();
    if (seconds < 1) return 0;
    // The days of a dated offer are the same for everybody, whenever the player comes by.
    const SpecialOfferData* proto = Proto();
    const bool isDated = proto && !proto->IsEvent && !proto->DateToStart.IsNever();
    const std::int64_t start = isDated ? proto->DateToStart.UnixSeconds() : CreateTime;
    // With a start at 1000 and 500 seconds, an offer got at 1200 ends at 1500 like everybody's.
    // One got at 1600, outside those days, runs its own 500 seconds to 2100.
    const bool beganThen = start <= CreateTime && CreateTime < start + seconds;
    return (beganThen ? start : CreateTime) + seconds;
}

// Goes by the table alone: neither CreateTime nor the offer's own time to live matters here.
bool SpecialOfferState::IsInActivePeriod() const {
    const SpecialOfferData* proto = Proto();
    if (!proto || proto->IsEvent || proto->DateToStart.IsNever()) return false;
    const ServerTime now = Now();
    return proto->TimeToLive > 0 && proto->DateToStart < now &&
           now < proto->DateToStart.PlusSeconds(proto->TimeToLive);
}

bool SpecialOfferState::IsChain() const {
    const SpecialOfferData* proto = Proto();
    return proto && !proto->ChainName.empty();
}

bool SpecialOfferState::SellsWhatHeOwns() const {
    const SpecialOfferData* proto = Proto();
    const PresetData* preset = proto ? proto->Preset() : nullptr;
    return preset && std::ranges::any_of(preset->Islands(), [](const std::string& island) {
               return BoughtCloudRegions::Instance().IsIslandBought(island);
           });
}

// _leftAs remembers the last kind, so a repeat of the same kind begins no second bonus, while an
// offer that ended and is then found bought still goes on to BUY.
void SpecialOfferState::ProceedRemove() {
    auto& player = Player();
    const auto& bought = player.AlreadyGivenSpecialOfferNames;
    const auto kind =
        std::ranges::find(bought, Name) != bought.end() ? ChainBonusType::BUY : ChainBonusType::END;
    // The tray's icon and the purchase may both close a bought offer; its bonus is begun once.
    if (std::exchange(_leftAs, kind) != kind && IsChain()) player.UpdateSpecialOfferChainList(*this, kind);
    // Found by address, so an offer that is not in the list removes nothing. The list may have
    // held the last pointer, so nothing after this may touch the members.
    if (const auto* held =
            player.SpecialOffers->Find([this](const auto& offer) { return offer.get() == this; }))
        player.SpecialOffers->Remove(std::shared_ptr(*held));
}

} // namespace Purrfold
