/*
 * Drives moves between levels, the map and the camp, and checks where the player ends up when a
 * step fails. A move is only started by the call; it goes on while frames are played, so the tests
 * settle the game or wait for an arrival before they look at the location. Reloading adds saving
 * and replacing the progress to this path, and there real time must pass too, because the disk is
 * involved.
 */
#include "app/RoadGame.h"
#include "framework/observe/Subscriptions.h"
#include "framework/windows/ScreenLocker.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/save/CloudPackage.h"

#include <csignal>
#include <sys/resource.h>
#include <unistd.h>

namespace Purrfold {
namespace {

// Notes the moment its scene is taken down. It keeps a reference, so the list must outlive the
// object.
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
    // Declared after seen, so it is destroyed before the list that the handlers write to.
    Lifetime listening;
    auto& scenes = Service<GameScene>();
    listening += scenes.boardLeft.Connect([&](LevelJState&) { seen.push_back("old board left"); });
    listening += scenes.boardEntered.Connect([&](LevelJState&) { seen.push_back("new board entered"); });
    listening += game.stage.sceneLoaded.Connect([&] {
        if (game.CurrentScene().name == "Map") seen.push_back("map loaded");
    });
    listening += scenes.arrived.Connect([&] { seen.push_back("arrived"); });
    ASSERT_TRUE(scenes.LoadMap());
    // The move to the map has begun but not finished, so a second one is refused and not queued.
    EXPECT_FALSE(scenes.LoadLevel("level_1")) << "one move at a time";
    game.Settle();
    // The whole list is compared, so a step that is repeated or comes too early fails as well. The
    // old scene goes before its board is left, and arrived comes last.
    EXPECT_EQ(seen, (std::vector<std::string>{"old scene destroyed", "old board left", "new board entered",
                                              "map loaded", "arrived"}));
    EXPECT_TRUE(Service<Location>().IsMap());
    // The map has no level of its own here: the board entered on the way is the camp's.
    EXPECT_EQ(Service<Location>().Level(), "Camp");
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());
}

TEST(NavigatorTest, AMoveThatFailsHalfWayLeadsToTheMap) {
    RoadGame game;
    game.Start("level_1");
    // An unknown level is still accepted as a move; the failure only shows while it runs.
    ASSERT_TRUE(Service<GameScene>().LoadLevel("level_that_nobody_made"));
    game.Settle();
    ASSERT_TRUE(game.Find("StartFailedWindow")) << "the player is told";
    game.Tap("StartFailedWindow/Window/Buttons/Retry");
    game.Play(1); // the window goes
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsMap());
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked()) << "no loading screen stays";
}

TEST(NavigatorTest, ASaveOfTheCloudStartsTheGameAnew) {
    RoadGame game;
    game.Start("Camp");
    int arrivals = 0;
    const auto listening = Service<GameScene>().arrived.Connect([&] { ++arrivals; });
    // Takes the total number of arrivals since the start, hence 1 for the first reload and 2 for
    // the second. The pauses give the disk real time, which game time alone doesn't.
    const auto waitForArrival = [&](int number) {
        for (int i = 0; i < 2000 && arrivals < number; ++i) {
            game.Play(0.1);
            ::usleep(2000); // the disk is as slow as it is
        }
        game.Settle();
    };
    const auto saving = Service<ProgressSaver>().SaveToDisk("test");
    for (int i = 0; i < 2000 && !saving.IsFinished(); ++i) {
        game.Frame();
        ::usleep(2000);
    }
    // The package is taken before the cat's name and the 7 coins are added. Both must be gone
    // after the reload, which shows that board and player alike come from the package.
    CloudSaveObject package = ConstructCloudSave();
    const int coins = Player().Money->GetMoneyValue(MoneyName::COINS);
    Service<Location>().LevelState->CatNames.push_back("named later");
    Player().Money->SetMoneyValue(MoneyName::COINS, coins + 7, MoneyCap::Ignored);
    ASSERT_TRUE(Service<GameScene>().ReloadGame([package] { (void)ReplaceSaves(package); }));
    waitForArrival(1);
    ASSERT_TRUE(Service<Location>().IsCamp());
    ASSERT_TRUE(World::Find() && World::Find()->IsStarted());
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), coins);
    EXPECT_EQ(std::ranges::count(Service<Location>().LevelState->CatNames, "named later"), 0);
    EXPECT_FALSE(Service<IScreenLockerManager>().IsLocked());

    package.jsonPlayer.Value = "{";
    // The player's part is now cut-off JSON. The reload still runs to its arrival, but the
    // replacement must leave the coins and the place as they were.
    ASSERT_TRUE(Service<GameScene>().ReloadGame([package] { (void)ReplaceSaves(package); }));
    waitForArrival(2);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), coins) << "a broken one changes nothing";
    EXPECT_TRUE(Service<Location>().IsCamp());
}

TEST(NavigatorTest, WhatCantBeSavedIsNotReplacedEither) {
    RoadGame game;
    game.Start("Camp");
    const int coins = Player().Money->GetMoneyValue(MoneyName::COINS) + 7;
    Player().Money->SetMoneyValue(MoneyName::COINS, coins, MoneyCap::Ignored);
    // Writing past the file size limit raises SIGXFSZ, which ends the process by default. Ignored,
    // it lets the write fail with an error that the game can handle.
    signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit drops to 1 byte. The hard one stays, as an ordinary process couldn't
    // raise it again afterwards.
    const rlimit none{1, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
    bool isReplaced = false;
    ASSERT_TRUE(Service<GameScene>().ReloadGame([&] { isReplaced = true; }));
    for (int i = 0; i < 2000 && !Service<Location>().IsMap(); ++i) {
        game.Frame();
        ::usleep(2000);
    }
    // Lifted before the game settles, since the limit holds for the whole process and would make
    // later writes fail too.
    setrlimit(RLIMIT_FSIZE, &before);
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsMap());
    // The failed save stops the reload before its callback, so the 7 unsaved coins are still in
    // memory and the player lands on the map.
    EXPECT_FALSE(isReplaced);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), coins);
}

// While the camp is closed, LoadCamp leaves a new player at level_1. The same call leads to the
// camp once IsCampEnabled is set.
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
