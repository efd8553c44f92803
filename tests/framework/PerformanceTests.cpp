/*
 * Feeds the stage frames of a chosen length and checks that the measured frame rate follows a
 * two-second dip, while the state in force yields only to a longer slump.
 */
#include "framework/scene/PerformanceManager.h"

#include "engine/scene/Stage.h"

using namespace Purrfold;

TEST(PerformanceTest, ADipIsForgivenButAPlayersChoiceCountsAtOnce) {
    GameContext context;
    PerformanceManager manager;
    const auto play = [](double seconds, int framesPerSecond) {
        for (int i = 0; i < int(seconds * framesPerSecond); ++i)
            Service<Stage>().Frame({1.0 / framesPerSecond});
    };
    const auto& state = manager.PerformanceState();
    play(5, 60);
    play(2, 10);
    EXPECT_EQ(manager.FPS().Value(), 10);
    EXPECT_EQ(manager.MeasuredPerformance().Value(), Performance::Lo);
    EXPECT_EQ(state.Value(), Performance::High);
    play(5, 60);
    EXPECT_EQ(state.Value(), Performance::High);
    play(5, 10);
    EXPECT_EQ(state.Value(), Performance::Lo);
    // An explicit state outweighs the measurement through five slow seconds, until
    // SetAutoPerformanceState lets the measurement decide again.
    manager.SetExplicitPerformanceState(Performance::High);
    play(5, 10);
    EXPECT_EQ(state.Value(), Performance::High);
    manager.SetAutoPerformanceState();
    play(4, 10);
    EXPECT_EQ(state.Value(), Performance::Lo);
}
