// The end of a won level: records the win, draws what it gives, and keeps that in the save until the player
// has it.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/time/Task.h"

namespace Purrfold {

// For whoever decides that a level is won: its last main quest, with what that quest's chosen rewards hold.
// Does nothing on a level that is finished or failed already, and outside of levels. Goes on by itself.
void FinishLevel(StuffList chosen = {});

} // namespace Purrfold
