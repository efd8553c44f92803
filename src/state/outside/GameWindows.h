// The few windows that a change of saved state opens. Whoever has one puts its opener here:
//
//     Service<GameWindows>().seasonEnd = &ShowSeasonEnd;
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/base/Door.h"

#include <string_view>

namespace Purrfold {

class SubscriptionState;

struct GameWindows {
    Door<> socialNetworks;
    // These two wait until a board is on screen, and open once however often they are called.
    Door<std::string_view /*"spring_2026_season"*/> seasonAnnounce;
    Door<std::string_view /*season*/, const StuffList& /*what was given*/> seasonEnd;
    Door<const SubscriptionState&> subscriptionRewards;
    // The player has this many opened clouds; whoever asks for a rating decides whether it is time.
    Door<int> rating;
};

} // namespace Purrfold
