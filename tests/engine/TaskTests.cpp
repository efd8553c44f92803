/*
 * Checks coroutine tasks and timers, which go on when the stage runs a frame. A task runs inside
 * the call that starts it up to its first wait; after that a completed source or a passed delay is
 * acted on in Frame. The text in told records how far each one has come.
 */
#include "engine/scene/Stage.h"

using namespace Purrfold;

namespace {

struct TaskTest : testing::Test {
    GameContext context;
    std::string told;
    TaskTest() { Service<LogHub>().SetConsole(false); }
    static void Frame(double seconds = 0.1) { Service<Stage>().Frame({seconds}); }

    Task<int> Double(const TaskSource<int>& source) {
        told += "ask ";
        const int value = co_await source;
        if (value < 0) throw std::runtime_error("negative");
        co_return value * 2;
    }
    Task<> Tell(const TaskSource<int>& source) {
        const int value = co_await Double(source);
        told += std::to_string(value);
    }
    Task<> Count(int times) {
        for (int i = 1; i <= times; ++i) {
            told += std::to_string(i);
            co_await Wait(GameSeconds{0.05});
        }
    }
};

TEST_F(TaskTest, StartsInsideTheCallAndGoesOnOnlyFromTheFrame) {
    TaskSource<int> source;
    // Release gives up the handle, and the task runs on without it.
    Spawn(Tell(source)).Release();
    EXPECT_EQ(told, "ask ");
    source.Complete(21);
    // The first value stands: a second Complete is refused, and 21 doubled gives 42 in the next
    // frame.
    EXPECT_FALSE(source.Complete(5));
    EXPECT_EQ(told, "ask ");
    Frame();
    EXPECT_EQ(told, "ask 42");
}

TEST_F(TaskTest, AnErrorReachesTheWaiterAndAtLastTheLog) {
    std::string logged;
    auto listening = Service<LogHub>().Listen([&](const LogLine& line) { logged += line.message; });
    TaskSource<int> source;
    auto running = Spawn(Tell(source));
    // Double throws for a negative value. The error passes through Tell, which does not catch it,
    // ends the spawned task and is written to the log.
    source.Complete(-1);
    Frame();
    EXPECT_FALSE(running.IsConnected());
    EXPECT_NE(logged.find("negative"), std::string::npos);
}

TEST_F(TaskTest, EndsWithItsOwnerEvenFromInsideItself) {
    Object& cat = Service<Stage>().Current().AddObject("Cat");
    struct Counter : Component {};
    auto& counter = cat.Add<Counter>();
    counter.Run(Count(5));
    // The object and the text are parameters and not captures, because a coroutine keeps its
    // parameters in its own frame, while captures live in the lambda.
    const auto suicide = [](Object& object, std::string& text) -> Task<> {
        co_await NextFrame();
        object.Destroy();
        text += "x";
        co_await NextFrame();
        text += "never";
    };
    counter.Run(suicide(cat, told));
    // Count has written 1 when it was started and writes 2 in this frame. Then the other task
    // destroys the owner, may still finish its step with x, and neither of them wakes again.
    Frame();
    Frame();
    Frame();
    Frame();
    EXPECT_EQ(told, "12x");
}

TEST_F(TaskTest, TimersKeepTheirClocksAndStopWhenCut) {
    auto& scheduler = Service<Scheduler>();
    // With game time standing still, the game timer waits while the real one fires in each frame
    // of 0.1 seconds. Once the scale is 1 again, a single frame is enough for the game timer.
    Service<Clocks>().SetTimeScale(0);
    auto game = scheduler.After(GameSeconds{0.1}, [&] { told += "game "; });
    auto real = scheduler.Every(RealSeconds{0.1}, [&] { told += "real "; });
    auto cut = scheduler.NextFrame([&] { told += "cut "; });
    cut.Disconnect();
    Frame();
    Frame();
    EXPECT_EQ(told, "real real ");
    real.Disconnect();
    Service<Clocks>().SetTimeScale(1);
    Frame();
    EXPECT_EQ(told, "real real game ");
}

} // namespace
