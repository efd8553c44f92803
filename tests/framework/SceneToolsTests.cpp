/*
 * Tries the small helpers of a scene one by one: pool, spinner, animations, stretching and the
 * info display. Each test builds its objects on a canvas or from a template, lets simulated time
 * pass through the play fixture and then reads sizes, angles or pictures. The fixture listens to
 * the log all the while, so a test also fails when an error was merely logged. Expected values
 * after several steps belong to the summed time, not to the single step.
 */
#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"
#include "framework/Components.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/scene/LoadingCircles.h"
#include "framework/scene/ObjectZSwayRotation.h"
#include "framework/scene/PerformanceManager.h"
#include "framework/scene/Placing.h"
#include "framework/scene/ResourceAnimation.h"
#include "framework/scene/SceneObjectPool.h"
#include "framework/scene/SpinnerController.h"

using namespace Purrfold;

namespace {

struct SceneToolsTest : testing::Test {
    PlayTest play;
    std::string errors;
    // Gathers every line that isn't a plain log, except those that begin with [Sprites]. The
    // destructor checks the result in its body, while this connection and the string are both
    // still alive.
    Connection log = Service<LogHub>().Listen([this](const LogLine& line) {
        if (line.type != LogType::Log && !line.message.starts_with("[Sprites]"))
            errors += line.message + "\n";
    });
    SceneToolsTest() { AddFrameworkComponents(Service<ComponentRegistry>()); }
    ~SceneToolsTest() override { EXPECT_EQ(errors, ""); }
};

TEST_F(SceneToolsTest, APoolLendsTheLongestFreeFirst) {
    Object& home = play.OpenCanvas();
    SceneObjectPool pool("Common/ProgressBar", home);
    Object &a = pool.Obtain(), &b = pool.Obtain(), &c = pool.Obtain(Active::No);
    EXPECT_FALSE(c.IsSelfActive());
    // The borrowed object is hung below another one, to show that Free brings it back under the
    // home object.
    a.SetParent(&c);
    pool.Free(b);
    pool.Free(a);
    EXPECT_EQ(a.Parent(), &home);
    // b was freed before a, so it has been free the longest and is lent first.
    EXPECT_EQ(&pool.Obtain(), &b);
    pool.FreeAllCreated(); // a is free already and must not come twice
    EXPECT_EQ(&pool.Obtain(), &a);
    EXPECT_TRUE(a.IsActive());
    // A destroyed object must not be lent again. The free ones were a, b and c in this order, so
    // the next is c. After that the pool is empty and has to make a new object, which would be a
    // once more if a had been listed twice.
    b.Destroy();
    EXPECT_EQ(&pool.Obtain(), &c);
    Object& made = pool.Obtain();
    EXPECT_TRUE(&made != &a && &made != &c);
}

TEST_F(SceneToolsTest, ASpinnerCatchesUpAfterASlowFrame) {
    const Sprite pictures[3];
    Object& object = play.OpenCanvas().AddChild("Spinner");
    auto& image = object.Add<Image>();
    auto& spinner = object.Add<SpinnerController>();
    spinner.frames = {&pictures[0], &pictures[1], &pictures[2]};
    play.Frame(0.08);
    EXPECT_EQ(image.Shown(), nullptr);
    play.Frame(0.08);
    EXPECT_EQ(image.Shown(), &pictures[1]);
    // Two frames of 0.09 seconds lead from picture 1 over picture 2 to picture 0. That works only
    // if the time left over from earlier frames is carried on instead of being dropped at each
    // step.
    play.Frame(0.09);
    play.Frame(0.09);
    EXPECT_EQ(image.Shown(), &pictures[0]);
}

TEST_F(SceneToolsTest, AResourcePulsesAndTurnsUntilItIsOnceDisabled) {
    Object& holder = play.OpenCanvas().AddChild("Resource");
    Object &icon = holder.AddChild("Icon"), &rays = holder.AddChild("Rays");
    icon.SetScale(2);
    auto& animation = holder.Add<ResourceAnimation>();
    animation.spriteTransform = icon;
    animation.spriteBgTransform = rays;
    // The times add up to 1, 1.5 and 16 seconds. The turn is 24 degrees a second, so 16 seconds
    // make 384 degrees, which is 24 again, and the scale has come back to the 2 it began with.
    for (const auto& [seconds, scale, degrees] :
         {std::tuple(1., 2.1, 24.), {0.5, 2.05, 36.}, {14.5, 2., 24.}}) {
        play.Play(seconds);
        EXPECT_NEAR(icon.Scale().x, scale, 0.005);
        EXPECT_NEAR(rays.Rotation(), degrees, 1);
    }
    // Being switched off once ends the animation for good. If it had simply gone on, the rays
    // would stand at 48 degrees a second later.
    holder.SetActive(false);
    holder.SetActive(true);
    play.Play(1);
    EXPECT_NEAR(icon.Scale().x, 2, 0.005);
    EXPECT_NEAR(rays.Rotation(), 24, 1);
}

TEST_F(SceneToolsTest, ASwayBeginsAnewEachTimeItIsEnabled) {
    Object& sign = play.OpenCanvas().AddChild("Sign");
    sign.Add<ObjectZSwayRotation>();
    // The second round proves the new beginning: the sign was left near 0 and must stand at 10 at
    // once when it is enabled. Within a round the times add up to 0.5, 2, 4 and 5 seconds, so a
    // full sway takes four.
    for (int times = 0; times < 2; ++times) {
        sign.SetActive(true);
        EXPECT_EQ(sign.Rotation(), 10);
        for (const auto& [seconds, degrees] : {std::pair(0.5, 7.5), {1.5, -10.}, {2., 10.}, {1., 0.}}) {
            play.Play(seconds);
            EXPECT_NEAR(sign.Rotation(), degrees, 0.4);
        }
        sign.SetActive(false);
        play.Play(1);
        EXPECT_NEAR(sign.Rotation(), 0, 0.4);
    }
}

TEST_F(SceneToolsTest, TheLightOfTheLoadingCirclesRunsClockwise) {
    Object& circles = Service<Templates>().Instantiate("Lockers/BusyWait").NeedChild("Circles");
    // Finds the brightest dot by its size: the name of the child whose figure has the widest
    // bounds at this moment.
    const auto largest = [&] {
        return (*std::ranges::max_element(
                    circles.Children(), {},
                    [](const Object* dot) { return dot->Need<Figure>().player.Bounds().width; }))
            ->name;
    };
    for (const char* dot : {"Dot1", "Dot2", "Dot3"}) {
        play.Play(0.15);
        EXPECT_EQ(largest(), dot);
    }
}

TEST_F(SceneToolsTest, AnObjectStretchedToItsParentGoesOnFillingIt) {
    Object& canvas = play.OpenCanvas();
    Object &parent = canvas.AddChild("Parent"), &child = canvas.AddChild("Child");
    Area::Of(parent).SetAnchoredPosition({70, 30});
    Area::Of(child).SetSize({10, 10});
    SetAndStretchToParentSize(child, parent);
    // The parent grows only after the child was attached, so a child that had merely copied the
    // size once would fail. The frame that follows gives the layout time to settle.
    Area::Of(parent).SetSize({300, 200});
    play.Frame();
    EXPECT_EQ(child.Parent(), &parent);
    EXPECT_EQ(Area::Of(child).Size(), Vec2(300, 200));
    EXPECT_EQ(child.WorldPosition(), parent.WorldPosition());
}

TEST_F(SceneToolsTest, OneInfoDisplayStaysForTheWholeRun) {
    PerformanceManager performance;
    play.context.Lend<IPerformanceManager>(&performance);
    const auto open = [] { return Ref<Object>(Service<Templates>().Instantiate("Overlays/AppInfoDisplay")); };
    // Without displayFps the display removes itself within a frame, and the Ref turns false.
    const Ref<Object> unwanted = open();
    play.Frame();
    EXPECT_FALSE(unwanted);

    Service<AppInfoSettings>().displayFps = true;
    // Of two displays opened together the first stays and the second goes. The first must also
    // outlive the change of scene below and still show the frame rate afterwards.
    const Ref<Object> first = open(), second = open();
    play.Play(2.5);
    EXPECT_FALSE(second);
    ASSERT_TRUE(first);
    EXPECT_FALSE(first->Child("Version")->IsActive());
    play.stage.ChangeScene("Next", [](Scene&) {});
    play.Play(1.5);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Child("FrameRate")->Need<Label>().Text(), "60");
    // The manager is a local and is destroyed before the fixture's context, so the context must
    // let go of the pointer here.
    play.context.Lend<IPerformanceManager>(nullptr);
}

} // namespace
