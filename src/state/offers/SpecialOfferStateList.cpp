/*
 * Puts offers into the player's list by their table name and closes those that were bought. Add
 * refuses unknown names and names already held, and fits an event's offer to the time the event
 * has left. TakeBought enters the purchase first and then leaves the bonus to the offer's
 * ProceedRemove or, if the offer has gone, directly to the chain list.
 */
#include "state/offers/SpecialOfferStateList.h"

#include "data/catalogue/OfferLoaders.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void SpecialOfferStateList::Add(const std::string& name) {
    const SpecialOfferData* data = SpecialOfferLoader::Instance().Get(name);
    if (!data) return LogError("Unknown special offer " + name);
    if (Contains(name)) return LogWarning("SpecialOffer with name: " + name + " is exist and was ignored.");
    const auto offer = std::make_shared<SpecialOfferState>(name);
    if (data->IsEvent) {
        const auto isLive = [](const auto& event) {
            return event->Proto() && event->Proto()->WithinLifeTime();
        };
        // Takes the first live event found; without one the offer keeps the table's time. With
        // 90500 milliseconds left it gets 90 seconds, with 400 it gets 1.
        if (const auto* event = Player().EventStates->Find(isLive))
            // At least a second: 0 would be for ever.
            offer->SetTimeToLive(std::max(
                1, int(((*event)->Proto()->EndDate.unixMilliseconds - Now().unixMilliseconds) / 1000)));
    }
    Add(offer);
}

void SpecialOfferStateList::TakeBought(const SpecialOfferData& data) {
    PlayerJState& player = Player();
    const auto* held = Find([&](const auto& offer) { return offer->Name == data.Name; });
    const auto* chain = player.SpecialOfferChain.Find(data.ChainName);
    // The offer has ended, but its chain still waits to pay for that. The purchase then turns the
    // pending END bonus into a BUY one.
    const bool countsAsMissed = !held && chain && !(*chain)->RewardGiven &&
                                (*chain)->OfferName == data.Name &&
                                (*chain)->BonusType == ChainBonusType::END;
    if (!held && !countsAsMissed) return; // sold at a fair
    auto& bought = player.AlreadyGivenSpecialOfferNames;
    // Must come before ProceedRemove, which looks for the name here to choose BUY over END. A name
    // already listed is not added again.
    if (std::ranges::find(bought, data.Name) == bought.end()) bought.push_back(data.Name);
    // The copied pointer keeps the offer alive while ProceedRemove takes it out of this very list.
    if (held)
        std::shared_ptr(*held)->ProceedRemove();
    else
        player.UpdateSpecialOfferChainList(SpecialOfferState(data.Name), ChainBonusType::BUY);
}

bool SpecialOfferStateList::Contains(std::string_view name) const {
    return Find([&](const auto& offer) { return offer->Name == name; }) != nullptr;
}

} // namespace Purrfold
