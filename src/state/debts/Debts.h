// What the player has earned or bought and does not have yet. Whoever owes something writes it down here, in
// the same step in which it was earned; that step also marks it received, for good. The debt book pays: money
// and boosters at once, things for the board when the player is in his camp.
//
//     mission.Received = true;
//     Owe(mission.Rewards);
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/time/Task.h"

namespace Purrfold {

void Owe(const StuffList& goods);

// Pays what can be paid now. Every arrival and every `Owe` does it.
Task<> SettleDebts();

} // namespace Purrfold
