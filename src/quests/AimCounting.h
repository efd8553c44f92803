// How an aim of a running quest counts: from zero to its target, and never back from there.
#pragma once

#include "state/quests/QuestState.h"

namespace Purrfold::AimCounting {

// The saved aims of a quest, found again by their code; those that are missing begin anew.
void Bind(QuestState& quest, const QuestData& data);

// Each says whether anything changed.
bool Report(QuestAimState& aim, const AimParameters& parameters);
void Advance(QuestAimState& aim, int steps); // of one that is open, whatever it asks for
bool LookAgain(QuestAimState& aim); // at what counts without a report: counters, the board, the player's days

// Which aim a screen shows: of several the next one to reach, and the first when all are.
const QuestAimState& ShownAim(const QuestState& quest);
// What a screen shows, as in "3/10". Where all land is to be woken these are its cells.
int GetCount(const QuestAimState& aim);
int GetTarget(const QuestAimState& aim);
bool IsOfAllLand(const QuestAimState& aim);

} // namespace Purrfold::AimCounting
