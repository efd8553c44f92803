#include "app/RoadGame.h"
#include "framework/observe/Subscriptions.h"
#include "framework/windows/ScreenLocker.h"
#include "state/outside/Location.h"

namespace Purrfold {
namespace {

struct SeenInOrder final : Component {
    explicit SeenInOrder(std::vector<std::string>& list)
        : seen(list) {}
    std::vector<std::string>& seen;
    void OnDestroyed() override { seen.push_back("old scene destroyed"); }
};

TEST(NavigatorTest, AMoveGoesThroughItsStepsInOrder) {
    RoadGame game;
    game.Start("level_1");
    std::vector<std::string> seen;
    game.CurrentScene().AddObject("Witness").Add<SeenInOrder>(seen);
    Lifetime listening;
    auto& scenes = Service<GameScene>();
    listening += scenes.boardLeft.Connect([&](LevelJState&) { seen.push_back("old board left"); });
    listening += scenes.boardEntered.Connect([&](LevelJState&) { seen.push_back("new board entered"); });
    listening += game.stage.sceneLoaded.Connect([&] {
        if (game.CurrentScene().name == "Map") seen.push_back("map loaded");
    });
    listening += scenes.arrived.Connect([&] { seen.push_back("arrived"); });
    ASSERT_TRUE(scenes.LoadMap());
    EXPECT_FALSE(scenes.LoadLevel("level_1")) << "one move at a time";
    game.Settle();
    EXPECT_EQ(seen, (std::vector<std::string>{"old scene destroyed", "old board left", "new board entered",
                                              "map loaded", "arrived"}));
    EXPECT_TRUE(Service<Location>().IsMap());
    EXPECT_EQ(Service<Location>().Level(), "Camp");
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
}

TEST(NavigatorTest, AMoveThatFailsHalfWayLeadsToTheMap) {
    RoadGame game;
    game.Start("level_1");
    ASSERT_TRUE(Service<GameScene>().LoadLevel("level_that_nobody_made"));
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsMap());
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked()) << "no loading screen stays";
}

TEST(NavigatorTest, TheCampOpensLaterThanTheLevels) {
    RoadGame game;
    game.Start();
    EXPECT_EQ(Service<Location>().Level(), "level_1") << "a new player's first place";
    Service<GameScene>().LoadCamp();
    game.Settle();
    EXPECT_EQ(Service<Location>().Level(), "level_1");
    Player().IsCampEnabled = true;
    Service<GameScene>().LoadCamp();
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsCamp());
}

} // namespace
} // namespace Purrfold
