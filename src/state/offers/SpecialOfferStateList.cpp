#include "state/offers/SpecialOfferStateList.h"

#include "data/catalogue/OfferLoaders.h"
#include "state/Clock.h"
#include "state/events/EventStateList.h"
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
        if (const auto* event = Player().EventStates->Find(isLive))
            // At least a second: 0 would be for ever.
            offer->SetTimeToLive(std::max(
                1, int(((*event)->Proto()->EndDate.unixMilliseconds - Now().unixMilliseconds) / 1000)));
    }
    Add(offer);
}

bool SpecialOfferStateList::Contains(std::string_view name) const {
    return Find([&](const auto& offer) { return offer->Name == name; }) != nullptr;
}

} // namespace Purrfold
