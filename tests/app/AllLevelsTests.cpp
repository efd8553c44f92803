// Every island can be won by a newcomer, and the road leads him home. PURRFOLD_LEVELS may name just some.
#include "app/Newcomer.h"
#include "data/catalogue/LevelLoader.h"
#include "level/LevelFinish.h"
#include "state/outside/Location.h"

#include <iostream>
#include <sstream>

namespace Purrfold {
namespace {

// Names are split at white space: "level_1 level_3" gives two levels. An unset variable gives all
// of them, an empty one gives none.
std::vector<std::string> LevelsToPlay() {
    const char* wished = std::getenv("PURRFOLD_LEVELS");
    if (!wished) return LevelLoader::Instance().GetAllLevels();
    std::istringstream words(wished);
    return {std::istream_iterator<std::string>(words), {}};
}

TEST(AllLevelsTest, ANewcomerWinsThem) {
    // The list of levels is read before the loop makes a game of its own, so this one stands
    // around that reading.
    RoadGame first;
    for (const std::string& level : LevelsToPlay()) {
        RoadGame game;
        // Seeded anew for every level, so the play of one island does not depend on which others
        // were chosen.
        Service<Random>().Seed(11);
        game.Start(level);
        // Who comes so far has a home, and cats there that open clouds.
        constexpr int lessons = 7, usualCatPower = 150;
        if (LevelLoader::Instance().GetLevelIndex(level) >= lessons) Player().SetCatPower(usualCatPower);
        Newcomer player(game);
        const bool hasWon = player.Win(level);
        // An expectation, not an assertion: after a lost island the others are still played and
        // reported.
        EXPECT_TRUE(hasWon) << level;
        std::cout << level << ": " << player.moves << " moves, " << player.waited << " without anything to do"
                  << (hasWon ? "" : ", NOT WON" + WhatIsLeft()) << std::endl;
    }
}

// All that could be merged is spent: threads come again, and what cats fetch.
TEST(AllLevelsTest, WhoseNurseryHadNoQuestLeftWakesAllOfIt) {
    RoadGame game;
    game.Start("Nursery");
    constexpr int openClouds = 200;
    Player().SetCatPower(openClouds);
    World& world = *World::Find();
    // With the first three quests finished and no quest running, the save looks like one whose
    // next quest has yet to be given.
    for (const char* quest : {"nursery_1", "nursery_2", "nursery_3"})
        world.levelState.FinishedQuests.Set(quest, true);
    world.levelState.Quests.clear();
    const std::set<std::string> lasting{"store_yarn", "pond", "meadow", "house_2"};
    std::vector<ItemId> spent;
    for (const BoardItem* item : world.board.Items())
        if (world.board.IsAwake(*item) && !lasting.contains(item->Name())) spent.push_back(item->Id);
    // The ids were gathered first, because removing items changes the collection that the loop
    // above walks through.
    for (const ItemId item : spent)
        world.board.Remove(item, ItemRemoveSource::SOLD);
    game.Save();
    // Reads the save of the first game, which stays in scope because the folder belongs to it. The
    // missing quest has to be found on this loading.
    RoadGame again(game.folder.path);
    Service<Random>().Seed(3);
    again.Start("Nursery");
    IslandTurns turns;
    constexpr double halfAnHour = 1800, turn = 1.6;
    double played = 0;
    // A reference into the loaded world, so the loop sees the quest finished without asking again.
    // It holds only while that world stays loaded.
    const auto& done = World::Find()->levelState.FinishedQuests;
    // Half an hour of game time in turns of 1.6 seconds is about 1125 turns, each followed by
    // eight frames of 0.2.
    for (; played < halfAnHour && !done.Contains("nursery_4"); played += turn) {
        turns.Act(*World::Find());
        again.Frames(8, turn / 8);
    }
    EXPECT_TRUE(done.Contains("nursery_4")) << World::Find()->board.Indexes.DeadFields.Count() << " sleep";
}

// Expects a level that has just been won and ends on the settled map. The order is that of the
// screens: score, gifts, perhaps a question, map.
void TakeTheGifts(RoadGame& game, const std::string& picture) {
    game.TapScoreAway(picture + "_score");
    game.WaitFor("Result");
    game.SavePicture(picture + "_gifts");
    game.Tap("Result/Window/Leave");
    game.Play(1);
    // The question does not come every time, so it is answered only if it is there.
    if (game.Find("MessageWindow")) game.Tap("MessageWindow/Window/Buttons/Yes");
    game.WaitFor("Map");
    game.Settle();
}

TEST(RoadTest, LeadsFromAnEmptySaveToTheOpenCamp) {
    RoadGame game;
    Service<Random>().Seed(5);
    game.Start();
    constexpr int lessons = 7;
    for (int number = 1; number <= lessons; ++number) {
        const std::string level = "level_" + std::to_string(number),
                          picture = "road_" + std::to_string(number);
        // No level is loaded by name here: the first comes from the empty save, and the later ones
        // from the button on the map. A wrong step on the road shows at once.
        ASSERT_EQ(Service<Location>().Level(), level);
        game.SavePicture(picture + "_begin");
        ASSERT_TRUE(Newcomer(game).Win(level));
        TakeTheGifts(game, picture);
        game.Play(4); // the cat is there, and what comes next lies open
        game.SavePicture(picture + "_map");
        // After the last lesson the map offers the camp instead of a level, so the check for
        // LevelInfo must not be reached.
        if (number == lessons) break;
        ASSERT_TRUE(game.Find("LevelInfo/Buttons/Play")) << "after " << level;
        game.Tap("LevelInfo/Buttons/Play");
        game.Settle();
    }
    ASSERT_TRUE(Player().IsCampEnabled);
    ASSERT_TRUE(game.Find("CampInfo/Buttons/Play")) << "the cat goes home by itself";
    game.Tap("CampInfo/Buttons/Play");
    game.Settle();
    EXPECT_TRUE(Service<Location>().IsCamp());
    game.Play(4);
    game.SavePicture("road_camp");
    // What was won on the road travels as orbs, and arriving at the camp has to open them all.
    EXPECT_EQ(Player().OrbCount(), 0) << "everything is unpacked";
}

} // namespace
} // namespace Purrfold
