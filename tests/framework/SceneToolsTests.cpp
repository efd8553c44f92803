#include "engine/templates/Templates.h"
#include "engine/testing/PlayTest.h"
#include "engine/ui/Label.h"
#include "framework/Components.h"
#include "framework/scene/AppInfoDisplay.h"
#include "framework/scene/PerformanceManager.h"
#include "framework/scene/SceneObjectPool.h"
#include "framework/scene/SpinnerController.h"

using namespace Purrfold;

namespace {

struct SceneToolsTest : testing::Test {
    PlayTest play;
    std::string errors;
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
    a.SetParent(&c);
    pool.Free(b);
    pool.Free(a);
    EXPECT_EQ(a.Parent(), &home);
    EXPECT_EQ(&pool.Obtain(), &b);
    pool.FreeAllCreated(); // a is free already and must not come twice
    EXPECT_EQ(&pool.Obtain(), &a);
    EXPECT_TRUE(a.IsActive());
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
    play.Frame(0.09);
    play.Frame(0.09);
    EXPECT_EQ(image.Shown(), &pictures[0]);
}

TEST_F(SceneToolsTest, OneInfoDisplayStaysForTheWholeRun) {
    PerformanceManager performance;
    play.context.Lend<IPerformanceManager>(&performance);
    const auto open = [] { return Ref<Object>(Service<Templates>().Instantiate("Overlays/AppInfoDisplay")); };
    const Ref<Object> unwanted = open();
    play.Frame();
    EXPECT_FALSE(unwanted);

    Service<AppInfoSettings>().displayFps = true;
    const Ref<Object> first = open(), second = open();
    play.Play(2.5);
    EXPECT_FALSE(second);
    ASSERT_TRUE(first);
    EXPECT_FALSE(first->Child("Version")->IsActive());
    play.stage.ChangeScene("Next", [](Scene&) {});
    play.Play(1.5);
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Child("FrameRate")->Need<Label>().Text(), "60");
    play.context.Lend<IPerformanceManager>(nullptr);
}

} // namespace
