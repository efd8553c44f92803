// The end of a won level: records the win, draws what it gives, and keeps that in the save until the player
// has it.
//
//     FinishLevel          the win is in the save, with all that is owed for it
//     the score, the result screen: the player chooses; what he chose is in the save, too
//     TakeLevelResult      what he chose is on its way to the camp, the next level is open, he is on the map
//
// Killed anywhere between, the game goes on at the same step.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/time/Task.h"

namespace Purrfold {

class World;

// For whoever decides that a level is won: its last main quest, with what that quest's chosen rewards hold.
// Does nothing on a level that is finished or failed already, and outside of levels. Goes on by itself.
void FinishLevel(StuffList chosen = {});

// A board that was won before the game ended shows its result again. False when there is none for it.
bool ResumeLevelResult(const World& world);
// Counts at once what still waits for the last side quests: the board is about to go.
void CountLevelResult();

void ShowLevelResult();
Task<> ShowResultOnMap(); // of a board that was left, or could not be opened again, before it was taken
void TakeLevelResult();

} // namespace Purrfold
