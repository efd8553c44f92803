// The few windows that a change of saved state opens. Opens nothing until the interface binds its own.
#pragma once

#include "data/formats/StuffBase.h"

#include <string_view>

namespace Purrfold {

class SubscriptionState;

class GameWindows {
public:
    virtual ~GameWindows() = default;
    virtual void Show(std::string_view /*windowId*/) {}
    // These two wait until a board is on screen, and open once however often they are called.
    virtual void ShowSeasonAnnounce(std::string_view /*"spring_2026_season"*/) {}
    virtual void ShowSeasonEnd(std::string_view /*season*/, const StuffList& /*what was given*/) {}
    virtual void ShowSubscriptionRewards(const SubscriptionState&) {}
    // The player has this many opened clouds; the interface decides whether it is time to ask for a rating.
    virtual void OfferRating(int /*openedClouds*/) {}
};

} // namespace Purrfold
