// The few windows that a change of saved state opens. Each feature that has one listens; without it nothing
// opens.
//
//     Service<GameWindows>().ShowSeasonEnd.Connect(&ShowSeasonEnd).Release();
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/base/Signal.h"

#include <string_view>

namespace Purrfold {

class SubscriptionState;

struct GameWindows {
    Signal<std::string_view> Show;               // by identifier
    Signal<std::string_view> ShowSeasonAnnounce; // "spring_2026_season"
    Signal<std::string_view> ShowSeasonEnd;      // "spring_2026"; at each start until it was told
    Signal<const SubscriptionState&> ShowSubscriptionRewards;
    // The player has this many opened clouds; the interface decides whether it is time to ask for a rating.
    Signal<int> OfferRating;
    Signal<const StuffList&> ShowGifts; // that have come to the player and that nothing else shows
    Signal<> InviteFriends;             // to the game's own places in the social networks
};

} // namespace Purrfold
