#include "state/debts/Debts.h"

#include "state/outside/ProgressSaver.h"
#include "state/outside/Rewards.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void Owe(const StuffList& goods) {
    if (goods.empty()) return;
    for (const StuffPointer& stuff : goods)
        Player().OwedToCamp.push_back(stuff->Fix());
    Service<ProgressSaver>().Ask();
    Spawn(SettleDebts()).Release();
}

Task<> SettleDebts() {
    // What a full purse leaves of one delivery is owed anew.
    while (!Player().OwedToCamp.empty()) {
        const StuffList owed = std::exchange(Player().OwedToCamp, {});
        if (co_await DeliverToCamp(owed, RewardSource::LEVEL_RESULT)) continue;
        // Tried again at the next arrival, and with the next debt.
        StuffList& again = Player().OwedToCamp;
        again.insert(again.begin(), owed.begin(), owed.end());
        co_return;
    }
}

} // namespace Purrfold
