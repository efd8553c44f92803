/*
 * Moves an object with Moveable and looks where it stands after a given time. PlayTest supplies
 * the time: Play runs the game for so many seconds, and positions are read between such calls, so
 * the times in a test add up. Callbacks write words into told, which shows which movements ended
 * and in what order.
 */
#include "engine/testing/PlayTest.h"
#include "engine/ui/Area.h"
#include "framework/motion/CurvedMoves.h"
#include "framework/motion/Moveable.h"

using namespace Purrfold;

namespace {

struct MotionTest : testing::Test {
    PlayTest play;
    Object& object = play.CurrentScene().AddObject("Cat");
    Moveable& moveable = object.Add<Moveable>();
    std::string told;

    std::function<void()> Tell(std::string word) {
        return [this, word] { told += word + " "; };
    }
    void ExpectNear(Vec2 place, float tolerance = 0.08f) const {
        EXPECT_LT(Distance(object.WorldPosition(), place), tolerance)
            << object.WorldPosition().x << ", " << object.WorldPosition().y;
    }
};

TEST_F(MotionTest, ANewTargetReplacesTheOldOneFromWhereItIs) {
    // At speed 2 the way of 10 takes 5 s. The later 5 s of play would bring out "far" if the
    // replaced movement were still alive.
    moveable.MoveOverSpeed({10, 0}, 2, 0, {.callback = Tell("far")});
    play.Play(1);
    ExpectNear({2, 0});
    moveable.SmoothMoveOverSeconds({2, 4}, 1, {.callback = Tell("near")});
    play.Play(0.5);
    ExpectNear({2, 2}, 0.15f);
    play.Play(0.6);
    EXPECT_EQ(object.WorldPosition(), Vec2(2, 4));
    play.Play(5);
    EXPECT_EQ(told, "near ");
}

TEST_F(MotionTest, WhatIsThereAlreadyEndsInsideTheCall) {
    // The target is 0.5 away and the range is 1, so there is nothing to move, but the callback
    // still runs.
    moveable.MoveOverSpeed({0.5f, 0}, 1, 1, {.callback = Tell("in-range")});
    EXPECT_EQ(object.WorldPosition(), Vec2());
    // A condition that is false from the start ends the movement on the spot and also calls back.
    moveable.MoveOverSpeed({9, 0}, 1, 0, {.callback = Tell("forbidden"), .condition = [] { return false; }});
    EXPECT_EQ(object.WorldPosition(), Vec2());
    moveable.MoveOverSeconds({3, 0}, 0, {.callback = Tell("at-once")});
    EXPECT_EQ(object.WorldPosition(), Vec2(3, 0));
    EXPECT_EQ(told, "in-range forbidden at-once ");
}

TEST_F(MotionTest, AMovementStartedByTheLastOnesEndCanBeStopped) {
    // Zero seconds end the movement inside this call, so the callback starts the next one before
    // running has its value. The handle must stop that successor too.
    const MoveHandle running = moveable.MoveOverSeconds({1, 0}, 0, {.callback = [this] {
                                                            moveable.MoveOverSpeed({9, 0}, 1);
                                                        }});
    play.Play(0.5);
    ExpectNear({1.5f, 0});
    moveable.Stop(running);
    play.Play(1);
    ExpectNear({1.5f, 0});

    moveable.GetSmoothShuttler().StartAtPosition({4, 0}, {4, 2}, 0, 2);
    play.Play(0.5);
    ExpectNear({4, 0.5f});
    moveable.GetSmoothShuttler().Stop();
    EXPECT_FALSE(moveable.IsMoving());
}

TEST_F(MotionTest, ShuttlesKeepTheirRounds) {
    const auto at = [this](double seconds) {
        play.Play(seconds);
        return object.WorldPosition().x;
    };
    moveable.SmoothShuttle({0, 0}, {4, 0}, 2); // turns at half the way
    // It goes to 2 and back within the 2 s.
    EXPECT_NEAR(at(1), 2, 0.1);
    EXPECT_NEAR(at(1), 0, 0.1);
    moveable.SmoothDoubleShuttle({0, 0}, {4, 0}, 10);
    // Reaches 4 after 1 s, falls to 2, is at 4 again after 3 s and halfway back at 6.5 s.
    EXPECT_NEAR(at(1), 4, 0.1);
    EXPECT_NEAR(at(1), 2, 0.1);
    EXPECT_NEAR(at(1), 4, 0.1);
    EXPECT_NEAR(at(3.5), 2, 0.1);
    moveable.OneSideShuttle({0, 0}, {4, 0}, 2, 1);
    // Out in 2 s, so 3 of 4 after 1.5 s. At 2.5 s it is back at the start and waits there for 1 s;
    // at 4 s it is halfway out again.
    EXPECT_NEAR(at(1.5), 3, 0.1);
    EXPECT_NEAR(at(1), 0, 0.01);
    EXPECT_NEAR(at(1.5), 2, 0.15);
}

TEST_F(MotionTest, ADragOrHidingEndsEverything) {
    Area& area = Area::Of(play.OpenCanvas().AddChild("Hand"));
    auto& hand = area.Owner().Add<Moveable>();
    hand.SmoothShuttle({0, 0}, {80, 0}, 2, Moves::Anchored);
    play.Play(0.5);
    EXPECT_NEAR(area.AnchoredPosition().x, 20, 3);
    area.Owner().SetActive(false);
    // Switching on again does not resume the movement.
    area.Owner().SetActive(true);
    EXPECT_FALSE(hand.IsMoving());

    auto& shuttler = moveable.GetSmoothShuttler();
    shuttler.Start({0, 8}, 2);
    play.Play(0.5);
    EXPECT_TRUE(object.Send("OnDragBeginMessage"));
    // The drag stopped it at (0, 2), so more time changes nothing.
    play.Play(0.5);
    ExpectNear({0, 2}, 0.2f);
    object.SetActive(false);
    // Return does nothing while the object is inactive; once active it goes back to the start
    // within the call.
    shuttler.Return();
    ExpectNear({0, 2}, 0.2f);
    object.SetActive(true);
    shuttler.Return();
    EXPECT_EQ(object.WorldPosition(), Vec2());
}

TEST_F(MotionTest, ACurvePushesToTheLeftOfTheWay) {
    // The curve is 0 at both ends and 1 in the middle, times 2: halfway from (0, 0) to (4, 0) the
    // object is 2 to the left, at (2, 2), and it still lands on the target.
    DoMoveExt(
        object, {4, 0}, 1, [](float t) { return 4 * t * (1 - t); }, 2)
        .With(Ease::Linear);
    play.Play(0.5);
    ExpectNear({2, 2}, 0.15f);
    play.Play(0.6);
    ExpectNear({4, 0}, 0.001f);
}

} // namespace
