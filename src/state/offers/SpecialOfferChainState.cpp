/*
 * Holds the moment at which a chain's bonus falls due and pays it out once. The constructor sets
 * that moment, StartCountdown may bring it forward and sets the timer, and GiveReward checks
 * everything again before it owes the reward. A state just built or read has no timer until
 * StartCountdown is called.
 */
#include "state/offers/SpecialOfferChainState.h"

#include "data/catalogue/OfferLoaders.h"
#include "data/rewards/RewardCompiler.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/offers/SpecialOfferState.h"

namespace Purrfold {

// An expired offer counts from its expiry, not from when that was noticed: expired at 1000 with a
// cooldown of 3600 it is due at 4600, even if noticed at 5000. The minimum keeps a later
// ExpireTimestamp from delaying it, since SetTimeToLive does not change that field.
SpecialOfferChainState::SpecialOfferChainState(const SpecialOfferState& offer, ChainBonusType type,
                                               int cooldownSeconds)
    : OfferName(offer.Name)
    , BonusType(type)
    , CooldownTimestamp((offer.IsExpired() ? std::min(offer.ExpireTimestamp, NowSeconds()) : NowSeconds()) +
                        cooldownSeconds) {}

void SpecialOfferChainState::StartCountdown() {
    // Never longer than from now on: the clock may have been ahead when it began.
    if (const SpecialOfferData* offer = SpecialOfferLoader::Instance().Get(OfferName))
        CooldownTimestamp = std::min(
            CooldownTimestamp,
            NowSeconds() + (BonusType == ChainBonusType::BUY ? offer->BuyCooldown : offer->EndCooldown));
    _countdown = CallAt(ServerTime::FromUnixSeconds(CooldownTimestamp), [this] { GiveReward(); });
}

void SpecialOfferChainState::GiveReward() {
    const SpecialOfferData* offer = SpecialOfferLoader::Instance().Get(OfferName);
    if (!offer || RewardGiven || NowSeconds() < CooldownTimestamp) return;
    const RewardData* reward =
        BonusType == ChainBonusType::BUY ? offer->BonusBuyReward : offer->BonusEndReward;
    if (!reward) return;
    // Set before the reward is owed, so a call that comes back here meanwhile does not pay twice.
    RewardGiven = true;
    RewardOptions options;
    options.RewardNames = {reward->Name};
    Owe(RewardCompiler::CompileRewardStuff(*reward), RewardSource::SPECIAL_OFFER, options);
}

} // namespace Purrfold
