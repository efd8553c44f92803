// Units that decide by themselves: their ways, and who works on an item while others wait.
#include "agents/AgentsTest.h"

#include "agents/ActionTarget.h"

using namespace Purrfold;

namespace {

// A worker with no ways of its own, so that a test can give it actions or walk it by hand, and its
// time passes only while Live runs.
struct Worker final : CatlikeFiniteMachine {
    BoardPosition place;
    Worker(WorldAgents& agents, CellCoords cell)
        : CatlikeFiniteMachine(agents, place)
        , place{MiddleOf(cell).x, MiddleOf(cell).y, 0} {}
    // A hundred makes one cell a second: the second test expects x near 1.5 after one second of
    // walking from 0.5.
    float GetSpeed() const override { return 100 * SpeedBoost; }
    // Time is cut into tenths and a remainder counts as a whole step: 0.55 gives six steps, 0.6
    // seconds in all. Tolerances below leave room for one step.
    void Live(float seconds) {
        for (; seconds > 0; seconds -= 0.1f)
            Act(0.1f);
    }
};

TEST_F(AgentsTest, AnItemHasOneWorkerWhoIsLetGoWhenItIsTakenAway) {
    Settle({"a:bush . . .", ". . . ."});
    ItemCollect bush(*agents, ItemAt({0, 0}), 6);
    Worker first(*agents, {3, 0}), second(*agents, {3, 1});
    int collected = 0;
    // worker is captured by value because the loop variable changes, while bush and collected are
    // shared by both.
    for (Worker* worker : {&first, &second})
        worker->SetupFiniteMachine(
            {}, {{CatAction::MOVE_NEAREST, [&, worker] { return worker->MoveToTarget(bush); }},
                 {CatAction::COLLECT, [&, worker] {
                      // Away from the bush this gives false without asking for the work, so only a
                      // worker who stands there can take it.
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
    // No time has passed for second since the call, so StopAnyActing itself has to end its walk.
    EXPECT_FALSE(second.IsMoving());
    EXPECT_TRUE(bush.CanAct());
    // The timestamp counts seconds and the clock milliseconds, hence the division. A minute ahead
    // must forbid both the work and the walk there.
    bush.nextCollectTimestamp = clock.now.unixMilliseconds / 1000 + 60;
    EXPECT_FALSE(bush.CanAct() || bush.CanMoveTo(first));
}

TEST_F(AgentsTest, AWorkerThatIsPushedAsideWalksOnToItsPoint) {
    Settle({". . . . .", ". . . . ."});
    Worker worker(*agents, {0, 0});
    int pushed = 0, arrived = 0;
    const Vec2 point{3.5f, 0.5f};
    worker.MoveToPoint(point, {1, 0.2f}, [&] { ++arrived; });
    worker.Live(1);
    EXPECT_NEAR(worker.Place().x, 1.5f, 0.11f);
    // The push cuts into the walk to point. It has its own callback, and arrived has to stay 0
    // until the worker has walked on by itself.
    worker.PushToPoint({0.5f, 1.5f}, 20, [&] { ++pushed; });
    worker.Live(0.55f);
    EXPECT_EQ(pushed, 1);
    EXPECT_EQ(worker.GetFieldUnder(), (CellCoords{0, 1}));
    EXPECT_EQ(arrived, 0);
    worker.Live(5);
    EXPECT_EQ(arrived, 1);
    EXPECT_TRUE(worker.PointInRange(point, 10));

    worker.MoveToFieldInstant({2, 1});
    // The worker stands at {2.5, 1.5}, only 0.4 from the point, so the callback comes at once and
    // the place does not change.
    worker.MoveToPoint({2.9f, 1.5f}, {1, 0}, [&] { ++arrived; });
    worker.Live(0.1f);
    EXPECT_EQ(arrived, 2) << "near enough";
    EXPECT_EQ(worker.Place(), MiddleOf({2, 1}));

    worker.BoostSpeed(2);
    worker.MoveToField({0, 1});
    worker.Live(0.5f);
    // Half a second at two cells a second leads from 2.5 to 1.5, and one step is now 0.2 long.
    EXPECT_NEAR(worker.Place().x, 1.5f, 0.21f);
    worker.StopMove();
    EXPECT_EQ(worker.SpeedBoost, 1) << "for one action";
}

} // namespace
