// How a quest ends: its aims are reached, or the player pays to skip it; it pays, once; it is claimed, or
// completes by itself.
//
// Nothing here belongs to a window: what was begun ends even when the screen closes.
#pragma once

#include "engine/time/ServerTime.h"
#include "engine/time/Task.h"
#include "state/quests/QuestState.h"

namespace Purrfold::QuestEnding {

void Finish(const QuestPointer& quest); // its last aim was reached
void Resume(const QuestPointer& quest); // it was finished when the game was left

// For the player's buttons. False: there is nothing to claim, or the board's time is over.
Task<bool> Claim(QuestPointer quest);

enum class Skip {
    Skipped,
    TooLate, // it is finished already, or the board's or its season's time is over: nothing was paid
    NotForSale,
    SpendingIsOff, // by the player's own switch
    NotEnoughMoney,
};
Task<Skip> SkipQuest(QuestPointer quest);
bool IsTooLateToSkip(const QuestState& quest);
ServerTime SkipsUntil(const QuestState& quest); // the end of its season; never for any other

} // namespace Purrfold::QuestEnding
