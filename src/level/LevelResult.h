// Draws what a won level gives.
#pragma once

#include "data/formats/StuffBase.h"

namespace Purrfold {

class LevelJState;
struct LevelCycleRewardData;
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

// What comes next for winning a level again and again, and how many wins it takes. Each round takes more.
struct CycleGift {
    const LevelCycleRewardData* reward = nullptr; // none: this level has no such gifts
    int wins = 0;
};
CycleGift NextCycleGift(const LevelProgressState& progress);
// One more win towards it. Gives the gift that this win has earned.
StuffList AdvanceCycle(LevelProgressState& progress);

// For those who write the tables: draws what the level on screen would give now, and logs it.
void TestFinishReward(const std::string& levelName);

} // namespace Purrfold
