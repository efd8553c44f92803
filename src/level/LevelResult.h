// Draws what a won level gives.
#pragma once

#include "data/formats/StuffBase.h"

namespace Purrfold {

class LevelJState;
struct LevelProgressState;
struct LevelResultState;
class World;

// The cards in the order in which they are shown. The timed chest takes its slot now.
// Without a world, what its land would have given is missing.
void DrawResultCards(LevelResultState& result, const LevelJState& board, const World* world);

// Cats and items of the board that go home with the player.
struct BoardFinds {
    StuffList cats, items;
};
BoardFinds DrawBoardFinds(const World& world);

// One more win towards the level's cycle of rewards. Gives the reward of a step that is complete.
StuffList AdvanceCycle(LevelProgressState& progress);

// For those who write the tables: draws what the level on screen would give now, and logs it.
void TestFinishReward(const std::string& levelName);

} // namespace Purrfold
