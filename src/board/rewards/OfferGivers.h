// Stuff that brings somebody or offers something: enemies, cats from the camp, events' points, offers,
// islands.
#pragma once

#include "board/rewards/StuffGivers.h"

namespace Purrfold {

RewardCheckResult GiveEnemy(const Gift& gift);
RewardCheckResult GivePortal(const Gift& gift);
RewardCheckResult GiveIsland(const Gift& gift);
RewardCheckResult GiveEventPoint(const Gift& gift);
RewardCheckResult GiveHint(const Gift& gift);
RewardCheckResult GiveSpecialOffer(const Gift& gift);
RewardCheckResult GiveOffersShowcase(const Gift& gift);
RewardCheckResult GiveGroupOffer(const Gift& gift);
RewardCheckResult GiveSubscription(const Gift& gift);

} // namespace Purrfold
