// What the player has earned or bought and does not have yet. Whoever owes something says so here, in the
// same step in which it was earned; that step also marks it received, for good. There is nothing to wait for
// and nothing to undo: what can be given comes at once, the rest stands in the book and comes when it can.
//
//     mission.Received = true;
//     Owe(mission.Rewards);
//
// The book has three pages, saved with what they belong to: the player's `OwedToCamp` and `BoughtForCamp`,
// and each board's `PendingRewards`. Nobody else writes on them.
#pragma once

#include "state/outside/Rewards.h"

namespace Purrfold {

class LevelJState;
class StuffHint;
struct CatData;

// Money, boosters and the like come at once; things for a board, and what home teaches, when the player is
// there.
void Owe(const StuffList& goods, RewardSource why = RewardSource::LEVEL_RESULT,
         const RewardOptions& options = {});
// What belongs on this board and on no other.
void OweToBoard(LevelJState& board, const StuffList& goods);

// The cats that wait for the player at home, each as often as it is owed.
std::vector<const CatData*> CatsOwedAtHome(const LevelJState& home);

// What home teaches is owed until it was read.
void CountAsRead(const StuffHint& lesson);

// Pays what can be paid now. Every arrival does it.
void SettleDebts();

} // namespace Purrfold
