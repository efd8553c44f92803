/*
 * Checks tweens, sequences and eases by playing frames of a stated length and comparing positions,
 * scales and callbacks with values worked out beforehand. Callbacks made by Tell append words to
 * one string in the fixture; Told hands that string over and empties it, so an expectation sees
 * just what was told since the previous one. Where a test compares a whole string, the order of
 * the callbacks is checked along with their number.
 */
#include "engine/motion/Tween.h"

#include "engine/scene/Stage.h"

using namespace Purrfold;

namespace {

struct TweenTest : testing::Test {
    // Declared first, so it is built before the stage is asked for below and destroyed after the
    // other members.
    GameContext context;
    Stage& stage = Service<Stage>();
    Object& cat = stage.Current().AddObject("Cat");
    std::string told;
    TweenTest() { Service<LogHub>().SetConsole(false); }
    void Frame(double seconds = 0.1) { stage.Frame({seconds}); }
    void Frames(int count, double seconds = 0.1) {
        while (count-- > 0)
            Frame(seconds);
    }
    std::function<void()> Tell(std::string what) {
        return [this, what] { told += what + " "; };
    }
    std::string Told() { return std::exchange(told, {}); }
};

TEST_F(TweenTest, StartsFromWhereItsTargetIsWhenTheDelayIsOver) {
    Tween::Move(cat, {10, 0}, 0.4f).With(Ease::Linear).Delay(0.2f);
    Frame();
    cat.SetPosition({6, 0});
    Frames(3);
    // Of the 0.4 s played, 0.2 s were delay, so half the move is done: halfway from 6 to 10 is 8.
    // Had the start been taken when the tween was made, this would be 5.
    EXPECT_NEAR(cat.Position().x, 8, 1e-3);
    Frames(2);
    EXPECT_EQ(cat.Position(), Vec2(10, 0));
}

TEST_F(TweenTest, AKillSkipsCompletionUnlessAskedToCompleteAndOnKillIsAlwaysLast) {
    const auto make = [&](std::string id) {
        return Tween::Move(cat, {10, 0}, 1).Id(id).OnComplete(Tell("complete")).OnKill(Tell("kill"));
    };
    make("walk");
    Frame();
    Service<Tweens>().Kill("run");
    EXPECT_EQ(Told(), "");
    Service<Tweens>().Kill("walk");
    EXPECT_EQ(Told(), "kill ");
    EXPECT_LT(cat.Position().x, 10);

    make("walk");
    Service<Tweens>().Kill(cat, Completing::Yes);
    EXPECT_EQ(Told(), "complete kill ");
    EXPECT_EQ(cat.Position().x, 10);

    const Tween last = make("walk");
    Frames(10);
    EXPECT_EQ(Told(), "complete kill ");
    // Ten frames of 0.1 s have already completed this move, so the handle names an ended tween and
    // the kill must call nothing again.
    last.Kill(Completing::Yes);
    EXPECT_EQ(Told(), "") << "what has ended ends once";
}

TEST_F(TweenTest, EndsAtOnceWithItsOwnerAlsoInsideASequence) {
    Object& other = stage.Current().AddObject("Other");
    // The sequence belongs to other and the move to cat, so destroying cat ends just the inner
    // move, and the sequence plays on to its call.
    Sequence(other).Append(Tween::Move(cat, {10, 0}, 0.2f).OnKill(Tell("move killed"))).Call(Tell("after"));
    Frame();
    cat.Destroy();
    EXPECT_EQ(Told(), "move killed ");
    Frames(2);
    EXPECT_EQ(Told(), "after ");
    Tween::Move(other, {1, 1}, 1).OnKill(Tell("scene left"));
    stage.ChangeScene("Next", [](Scene&) {});
    Frame();
    EXPECT_EQ(Told(), "scene left ");
    EXPECT_EQ(Service<Tweens>().Count(), 0u);
}

// The string is taken by reference and must outlive the coroutine. co_await binds tighter than the
// comparison, so the word is chosen after the tween has ended.
Task<> Wait(Tween tween, std::string& told) {
    told += co_await tween == TweenEnd::Completed ? "completed " : "killed ";
}

TEST_F(TweenTest, ResumesWhoWaitsForItAfterAKillToo) {
    auto first = Spawn(Wait(Tween::Move(cat, {1, 0}, 0.1f), told));
    const Tween stopped = Tween::Move(cat, {2, 0}, 9);
    auto second = Spawn(Wait(stopped, told));
    Frames(2);
    EXPECT_EQ(Told(), "completed ");
    stopped.Kill();
    EXPECT_EQ(Told(), "") << "never inside the call";
    Frame();
    EXPECT_EQ(Told(), "killed ");
}

TEST_F(TweenTest, ASequenceKeepsItsOrderHoweverLongAFrameIs) {
    for (const double frame : {0.01, 0.1}) {
        cat.SetPosition({0, 0});
        Service<Clocks>().SetTimeScale(frame == 0.1 ? 10 : 1);
        Sequence sequence(cat);
        // On the time line, a runs from 0 to 0.3 s, b joins it from 0 to 0.1 s, the gap lasts
        // until 0.4 s and c runs until 0.6 s, where d follows. With e set at 0.2 s, the order is b
        // e a c d end.
        sequence.Append(Tween::Move(cat, {1, 0}, 0.3f).OnComplete(Tell("a")))
            .Join(Tween::Rotate(cat, 90, 0.1f).OnComplete(Tell("b")))
            .Interval(0.1f)
            .Append(Tween::Move(cat, {2, 0}, 0.2f).OnStart([&] {
                // Finds 1 only if the first move was brought to its end before this one starts,
                // even when both fall into the same frame.
                told += cat.Position().x == 1 ? "c " : "late ";
            }))
            .Call(Tell("d"))
            .CallAt(0.2f, Tell("e"))
            .OnComplete(Tell("end"));
        EXPECT_NEAR(sequence.Duration(), 0.6f, 1e-5);
        // One frame of 0.1 s at time scale 10 covers 1 s and so the whole sequence; 61 frames of
        // 0.01 s pass its 0.6 s with one to spare.
        Frames(frame == 0.1 ? 1 : 61, frame);
        EXPECT_EQ(Told(), "b e a c d end ");
        EXPECT_EQ(cat.Position(), Vec2(2, 0));
    }
}

TEST_F(TweenTest, LoopsCarryOverWhatAFrameWentTooFar) {
    // Three frames make 0.3 s, which is 0.05 s into the second loop: 0.05 / 0.25 gives 0.2 for
    // Restart and 1 - 0.2 = 0.8 for Yoyo, which is then on its way back. Ten frames fill all four
    // loops, and the fourth Yoyo run ends at 0.
    struct Case {
        Loop kind;
        int frames;
        float x;
    };
    // A loop takes 0.25 s, a frame 0.1 s.
    for (const Case& c : {Case{Loop::Restart, 3, 0.2f}, Case{Loop::Restart, 7, 0.8f},
                          Case{Loop::Yoyo, 3, 0.8f}, Case{Loop::Yoyo, 6, 0.4f}, Case{Loop::Yoyo, 10, 0}}) {
        for (const bool inSequence : {false, true}) {
            cat.SetPosition({0, 0});
            Tween move = Tween::Move(cat, {1, 0}, 0.25f).With(Ease::Linear);
            // The handle now stands for the sequence, so Loops below repeats the sequence and not
            // the move inside it.
            if (inSequence) move = Sequence(cat).Append(move);
            move.Loops(4, c.kind);
            Frames(c.frames);
            EXPECT_NEAR(cat.Position().x, c.x, 1e-3) << c.frames << " frames, in a sequence: " << inSequence;
            EXPECT_EQ(move.IsPlaying(), c.frames < 10);
            move.Kill();
        }
    }
}

TEST_F(TweenTest, PausedPlayStopsGameTweensOnlyAndPunchesReturnHome) {
    cat.SetScale(2);
    Object& clock = stage.Current().AddObject("Clock");
    Service<Clocks>().SetTimeScale(0);
    Tween::Move(clock, {1, 0}, 0.2f).Unscaled();
    Tween::PunchScale(cat, {0.5f, 0.5f}, 0.4f);
    Frames(2);
    EXPECT_EQ(clock.Position().x, 1);
    EXPECT_NEAR(cat.Scale().x, 2, 1e-3);
    Service<Clocks>().SetTimeScale(1);
    float largest = 0;
    // Short frames sample the punch closely enough to catch its peak, and 45 of them outlast its
    // 0.4 s.
    for (int i = 0; i < 45; ++i) {
        Frame(0.01);
        largest = std::max(largest, cat.Scale().x);
    }
    EXPECT_GT(largest, 2.3f);
    EXPECT_EQ(cat.Scale().x, 2);
}

TEST_F(TweenTest, ATweenMayEndItselfAndASetterThatFailsEndsItsTween) {
    const Tween self = Tween::Value<float>(cat, 0, 1, 1, [&](float) { Service<Tweens>().Kill(cat); });
    // Needs an object of its own: the setter above kills the tweens of cat, which would end this
    // one without its own exception.
    const Tween faulty = Tween::Value<float>(stage.Current().AddObject("Dog"), 0, 1, 1,
                                             [](float) { throw std::runtime_error("no such thing"); });
    Frame();
    EXPECT_FALSE(self.IsPlaying());
    EXPECT_FALSE(faulty.IsPlaying());
}

TEST(EaseTest, EveryEaseRunsFromStartToEnd) {
    // Counts on InOutBounce being the last enumerator; an ease added after it would not be
    // reached.
    for (int i = 0; i <= int(Ease::InOutBounce); ++i) {
        EXPECT_NEAR(Eased(Ease(i), 0), 0, 2e-3) << i;
        EXPECT_NEAR(Eased(Ease(i), 1), 1, 2e-3) << i;
    }
    EXPECT_GT(Eased(Ease::OutBack, 0.6f), 1);
    EXPECT_LT(Eased(Ease::InBack, 0.4f), 0);
    // In the first half this ease is 2t², so 0.25 gives 2 * 0.0625 = 0.125.
    EXPECT_NEAR(Eased(Ease::InOutQuad, 0.25f), 0.125f, 1e-5);
    EXPECT_NEAR(CurveThrough({{0, 0}, {0.5f, 1}, {1, 0}})(0.5f), 1, 1e-5);
}

} // namespace
