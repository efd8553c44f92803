/*
 * Checks what a running world does around its saves, its merges that are still under way and its
 * clocks. The tests play on a drawn board, then close and open it again, or pass time by frames,
 * and look at what is left. The fixture lends the game a saver that writes the board's real
 * persistence and counts the calls, so a save that the game asks for by itself takes effect here
 * too.
 */
#include "board/BoardTest.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/StuffKinds.h"
#include "engine/scene/Stage.h"
#include "level/PowerReplenishment.h"
#include "level/WorldTimeout.h"
#include "state/outside/ProgressSaver.h"

using namespace Purrfold;

namespace {

// Saves the board whenever anybody asks for it, as the game does.
struct BoardSaver final : ProgressSaver {
    // A reference to the fixture's pointer, not a copy of it: opening a level puts another
    // persistence there, and the saver has to follow.
    std::shared_ptr<LevelPersistence>& save;
    int saves = 0;
    explicit BoardSaver(std::shared_ptr<LevelPersistence>& s)
        : save(s) {}
    Task<> SaveAsync(std::string, int, bool) override {
        ++saves;
        // Waits for the write, so the board is saved by the time the caller goes on.
        EXPECT_TRUE(save->SaveAsync().Result());
        co_return;
    }
};

struct WorldTest : BoardTest {
    BoardSaver saver{save};
    WorldTest() { context.Lend<ProgressSaver>(&saver); }
    // Takes the saver back before it is destroyed, since the context belongs to a base and
    // outlives it.
    ~WorldTest() override { context.Lend<ProgressSaver>(nullptr); }
};

TEST_F(WorldTest, ASaveInTheMiddleOfAMergeSeesAllOfIt) {
    Service<Random>().Seed(5); // no lucky coin
    level = "Camp";
    Play({"yarn_3 . yarn_3 yarn_3"}); // cat power changes with each, and that saves the game
    const int catPower = player.CatPower();
    // Playing the board has caused saves already; those of the merge are counted from here.
    saver.saves = 0;
    Drag({0, 0}, {2, 0});
    // Three yarn_3 leave with 1 each and one yarn_4 comes with 4, so the power rises by 1. A save
    // between those steps would hold a wrong sum, hence the single save checked below.
    EXPECT_EQ(player.CatPower(), catPower - 3 * 1 + 4);
    EXPECT_EQ(saver.saves, 1);
    Close(); // without another save
    Open();
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_4", 1}}));
    EXPECT_EQ(player.CatPower(), catPower - 3 * 1 + 4); // known items do not count again
}

TEST_F(WorldTest, LeavingFinishesWhatRests) {
    Play({"yarn_1 yarn_1 .      yarn_2 yarn_2", "yarn_1 . . . ."});
    // The third yarn_1 joins the two beside the empty cell. They become a yarn_2, which can merge
    // on with the two at its other side, and the merge rests before that.
    Drag({0, 1}, {2, 0});
    EXPECT_TRUE(world->merging.IsResting());
    // The save carries the chain to its end, so the reopened board has the yarn_3 and none of the
    // steps between.
    auto saving = world->SaveAsync(true);
    EXPECT_TRUE(saving.IsFinished());
    Close();
    Open();
    EXPECT_EQ(CountItems(), (std::map<std::string, int>{{"yarn_3", 1}}));
}

TEST_F(WorldTest, ARacesLastSecondWaitsForWhatStillMergesOn) {
    level = "speed_1";
    Play({"yarn_1 yarn_1 .      yarn_2 yarn_2", "yarn_1 . . . ."});
    const auto progress = std::make_shared<LevelProgressState>();
    auto& timeout = Service<Stage>().Current().AddObject("Hub").Add<WorldTimeout>(
        save->State(), progress, SpeedLevelLoader::Instance().Get(level, 1));
    const auto pass = [](int seconds) {
        // Ten frames to the second, so the countdown runs in small steps as in play.
        for (int i = 0; i < 10 * seconds; ++i)
            Service<Stage>().Frame({0.1});
    };
    timeout.Resume();
    save->State().SetTimeout(2);
    Drag({0, 1}, {2, 0});
    ASSERT_TRUE(world->merging.IsResting());
    // Four seconds pass where two were left, but the countdown stops at 1 while the merge rests.
    pass(4);
    EXPECT_EQ(save->State().Timeout(), 1);
    EXPECT_FALSE(save->State().IsFailed);
    // Once nothing merges any more, the last second may run out and the level fails.
    world->merging.FinishAll();
    pass(2);
    EXPECT_TRUE(save->State().IsFailed) << "it hasn't won";
}

TEST_F(WorldTest, ABoardIsSavedBeforeItsStartAndKnowsThatItIsStillToCome) {
    Draw({"yarn_1"});
    // Builds the world by hand, without starting the level, and saves it. The location has to know
    // the level and its state before the World is constructed.
    const auto build = [&] {
        Close();
        save = LevelPersistence::GetInstanceAsync(level).Result();
        Service<Location>().SetLevel(level);
        Service<Location>().LevelState = &save->State();
        world = std::make_unique<World>();
        world->SaveAsync(false).Result();
    };
    build();
    EXPECT_TRUE(world->isFirstLoad);
    EXPECT_FALSE(world->IsStarted());
    // The first build was saved, so this one is no first load; yet nobody has started the level,
    // and the save must tell the two apart.
    build();
    EXPECT_FALSE(world->isFirstLoad);
    EXPECT_FALSE(world->IsStarted());
    world->StartLevel();
    world->SaveAsync(false).Result();
    build();
    EXPECT_TRUE(world->IsStarted());
}

TEST_F(WorldTest, PowerComesBackWithTime) {
    level = "Camp";
    Play({"."});
    player.SetPower(1);
    player.SetLastPowerTime(clock.now.unixMilliseconds);
    // Forty minutes hold two whole units and ten minutes more: the power goes from 1 to 3, and the
    // last power time is set ten minutes back, so the rest is not lost.
    Wait(40 * 60); // a unit takes a quarter of an hour
    PowerReplenishment power;
    power.Start();
    // Started twice on purpose: the same forty minutes must not be paid again.
    power.Start();
    EXPECT_EQ(player.Power(), 3);
    EXPECT_EQ(player.LastPowerTime(), clock.now.unixMilliseconds - 10 * 60 * 1000);
    EXPECT_EQ(GetGemsCost(PowerReplenishment::GetIncreasePowerToMaxPrice()), 2 * 17);

    // A booster brings the next one sooner, though the wait for it has begun.
    player.BoosterStates.Init();
    player.BoosterStates.Add(StuffBooster("boost_power_1h"));
    EXPECT_EQ(PowerReplenishment::SecondsToNext(), 1);
    // Longer than the one second that is left; the frame after it lets the fourth unit arrive.
    Wait(2);
    Service<Stage>().Frame({2});
    EXPECT_EQ(player.Power(), 4);
}

} // namespace
