// The few windows that a change of saved state opens. Opens nothing until the interface binds its own.
#pragma once

#include <string_view>

namespace Purrfold {

class SubscriptionState;

class GameWindows {
public:
    virtual ~GameWindows() = default;
    virtual void Show(std::string_view /*windowId*/) {}
    virtual void ShowSubscriptionRewards(const SubscriptionState&) {}
    // The player has this many opened clouds; the interface decides whether it is time to ask for a rating.
    virtual void OfferRating(int /*openedClouds*/) {}
};

} // namespace Purrfold
