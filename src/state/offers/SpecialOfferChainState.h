// The bonus that a chain of offers gives some time after one of them has gone.
#pragma once

#include "engine/base/Connection.h"
#include "state/save/Json.h"

namespace Purrfold {

class SpecialOfferState;

enum class ChainBonusType {
    BUY = 1, // the offer was bought
    END = 2, // it ended
};

class SpecialOfferChainState final : public std::enable_shared_from_this<SpecialOfferChainState> {
public:
    SpecialOfferChainState() = default; // to be read
    SpecialOfferChainState(const SpecialOfferState& offer, ChainBonusType type, int cooldownSeconds);

    std::string OfferName;
    ChainBonusType BonusType = ChainBonusType::BUY;
    std::int64_t CooldownTimestamp = 0; // server seconds at which it is due
    bool RewardGiven = false;           // or given up for a later one

    void StartCountdown(); // as often as one likes
    void GiveReward();     // if it is due and was not given

    template <class Archive> void Fields(Archive& a) {
        a("OfferName", OfferName);
        a("BonusType", BonusType);
        a("CooldownTimestamp", CooldownTimestamp);
        a("RewardGiven", RewardGiven);
    }

private:
    Connection _countdown;
};

} // namespace Purrfold
