// Gives goods to the player. Until the reward engine binds its own nothing can be given. Who owes the player
// something doesn't come here, but to the debt book: `Owe` of state/debts/Debts.h.
#pragma once

#include "data/RewardOptions.h"
#include "data/formats/StuffBase.h"
#include "engine/time/Task.h"

namespace Purrfold {

// Why something is given.
enum class RewardSource {
    AUTO_ADD,
    CHEAT,
    CHOICE_CHEST,
    COLLECT,
    COMPLETE_HEAL,
    CREATE,
    ENEMY_DEAD,
    EVENTS,
    FADE,
    LEVEL_RESULT,
    MERGE,
    MERGE_HARD,
    PRESET,
    PROMO_CODE,
    QUEST,
    SELL,
    SHOP,
    SOCIAL_NETWORK,
    SPAWN,
    SPECIAL_OFFER,
    SUBSCRIPTION,
    TAP,
    UPGRADE,
    ITEM_COLLECTION,
    CALENDAR,
};

enum class RewardCheckResult {
    SUCCESS,
    ERROR,      // not now: whoever owes it keeps it and tries again
    NO_ROOM,    // the same, for want of a cell
    OVERFLOW,   // the wallet is full
    IMPOSSIBLE, // never: nobody knows such a thing any more. The log has been told, the debt may be forgotten
};

// What was paid for with real money is all the player's: no cap takes of it.
constexpr bool IsPaidFor(RewardSource source) {
    return source == RewardSource::PRESET || source == RewardSource::SUBSCRIPTION;
}

enum class PaidTo {
    Camp,  // things for a board come there only, all else at once
    Board, // the one in play
};

class Rewards {
public:
    virtual ~Rewards() = default;
    // Gives what can be given at this moment, and returns what is still owed: the rest, and lessons until
    // they were read.
    virtual StuffList Pay(const StuffList& goods, PaidTo place, RewardSource why,
                          const RewardOptions& options) {
        (void)place, (void)why, (void)options;
        return goods;
    }
};

} // namespace Purrfold
