// Gives goods to the player. Until the reward engine binds its own nothing can be given, and the answer says
// so: who pays must keep what it owes.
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

class Rewards {
public:
    virtual ~Rewards() = default;
    // In the camp at once; elsewhere, and before the camp stands, kept for its next start. Anything but
    // SUCCESS means that nothing was given: the sender still owes it, if it is possible at all.
    virtual Task<RewardCheckResult> SendToCampAsync(StuffList, RewardSource, RewardOptions = {});
    // Onto the board in play, or straight to the player.
    virtual Task<RewardCheckResult> GiveStuffs(StuffList, RewardSource, RewardOptions = {});
};

// SendToCampAsync that never throws: whether the debt is settled. A failure is logged.
Task<bool> DeliverToCamp(StuffList stuff, RewardSource source, RewardOptions options = {});

} // namespace Purrfold
