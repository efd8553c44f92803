// Who works on an item, and who has to wait.
#include "agents/AgentsTest.h"

#include "agents/ActionTarget.h"

using namespace Purrfold;

namespace {

struct Worker final : CatlikeFiniteMachine {
    BoardPosition place;
    Worker(WorldAgents& agents, CellCoords cell)
        : CatlikeFiniteMachine(agents, place)
        , place{MiddleOf(cell).x, MiddleOf(cell).y, 0} {}
    float GetSpeed() const override { return 100; }
    // Moves this worker alone, in steps of 0.1 seconds; the board's clock and the other worker
    // stand still.
    void Live(float seconds) {
        for (; seconds > 0; seconds -= 0.1f)
            Act(0.1f);
    }
};

// The first to move claims the bush, so the second stays put until the first has collected.
// Stopping the acting then halts the second as well and leaves the bush free.
TEST_F(AgentsTest, AnItemHasOneWorkerWhoIsLetGoWhenItIsTakenAway) {
    Settle({"a:bush . . .", ". . . ."});
    ItemCollect bush(*agents, ItemAt({0, 0}), 6);
    Worker first(*agents, {3, 0}), second(*agents, {3, 1});
    int collected = 0;
    for (Worker* worker : {&first, &second})
        worker->SetupFiniteMachine(
            {}, {{CatAction::MOVE_NEAREST, [&, worker] { return worker->MoveToTarget(bush); }},
                 {CatAction::COLLECT, [&, worker] {
                      // The cell is compared first, so Act is not called before the worker has
                      // arrived.
                      return worker->Cell() == CellCoords{0, 0} && bush.Act(*worker, [&] { ++collected; });
                  }}});
    first.Live(1);
    second.Live(1);
    EXPECT_TRUE(first.IsMoving() && !second.IsMoving()) << "whoever asks first";
    first.Live(3);
    second.Live(1);
    EXPECT_TRUE(first.IsWorking() && !second.IsMoving());
    first.Live(6);
    EXPECT_EQ(collected, 1);
    second.Live(2);
    EXPECT_TRUE(second.IsMoving()) << "its turn has come";
    bush.StopAnyActing();
    EXPECT_FALSE(second.IsMoving());
    EXPECT_TRUE(bush.CanAct());
    // The timestamp counts seconds and the clock milliseconds, hence the division. With a minute
    // still to go, the bush refuses both work and approach.
    bush.nextCollectTimestamp = clock.now.unixMilliseconds / 1000 + 60;
    EXPECT_FALSE(bush.CanAct() || bush.CanMoveTo(first));
}

} // namespace
