// What the game tells by itself when the player comes home on a day when everything happens at once.
#include "FestivalGame.h"
#include "state/events/EventEnding.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {
namespace {

// These tests play a FestivalGame through one or more visits and ask the window manager what has
// come up. They close windows and let quiet time pass between looks, so that what is found next
// was not left over from before. Where a visit must last, Save and LeaveIn put the state into a
// TestFolder from which the next game is made. Two tests hand in news of their own and watch
// whether its callback is run.
TEST(NewsTest, OneWindowAtAVisitAndThenPeace) {
    FestivalGame game(FestivalGame::Day::Begun, {}, "snow_2027_1");
    game.CloseAll();
    Player().SetCatPower(40); // the season and the calendar open, too
    game.PassPeace();
    std::vector<std::string> told;
    for (int i = 0; i < 4; ++i) {
        const auto open = Service<IWindowManager>().GetWindows();
        // Read before anything is closed, so two windows at once fail here.
        ASSERT_LE(open.size(), 1u);
        if (!open.empty()) told.push_back(open.front()->WindowId());
        game.CloseAll();
        game.Play(20);
        EXPECT_TRUE(Service<IWindowManager>().GetWindows().empty()) << "he has just closed one";
        game.PassPeace();
    }
    EXPECT_GE(told.size(), 2u);
    // A set drops repeats: if one id came twice, the set would be smaller than the list.
    EXPECT_EQ(std::set<std::string>(told.begin(), told.end()).size(), told.size()) << "each once";
}

// The festival speaks at the first visit, and lets the others speak at the next ones.
TEST(NewsTest, WhoPlaysForMinutesHearsOfEverythingInTheEnd) {
    // Made outside the loop, for the folder must outlive the game that saves into it. The first
    // visit gets an empty path, as nothing has been saved yet.
    TestFolder left;
    std::vector<std::string> told;
    for (int visit = 0; visit < 4; ++visit) {
        FestivalGame game(FestivalGame::Day::Begun, visit == 0 ? std::filesystem::path() : left.path);
        if (visit == 0) Player().SetCloudsUnlockedTotalCount(9);
        game.Travel();
        game.Play(12);
        const auto open = Service<IWindowManager>().GetWindows();
        ASSERT_EQ(open.size(), 1u) << visit;
        told.push_back(open.front()->WindowId());
        game.CloseAll();
        game.Save();
        game.LeaveIn(left.path);
    }
    // The order is checked as well as the names, one window for each of the four visits.
    EXPECT_EQ(told, (std::vector<std::string>{"EventBattlePassWindow", "SeasonAnnounceWindow", "RateUsWindow",
                                              "SocialNetworkPopup"}));
}

// He closes the game before he takes what his spin has doubled.
TEST(NewsTest, LuckThatWasPaidForComesBackAtTheNextVisit) {
    using enum FestivalGame::Day;
    TestFolder left;
    // The first visit only saves gems and progress. The second opens the window, spins and is
    // saved with nothing taken. The third must therefore still be able to open the same window.
    for (const FestivalGame::Day day : {Begun, Over, Over}) {
        FestivalGame game(day, day == Begun ? std::filesystem::path() : left.path);
        if (day == Begun) {
            Player().Money->SetMoneyValue(MoneyName::GEMS, 200);
            game.Event()->SetProgress(70);
        } else {
            game.Travel();
            game.Play(12);
            ASSERT_TRUE(game.Open("EventBattlePassWindow")) << game.Event()->SpinCounter << " spins";
            EventEnding::Spin(*game.Event(), game.Event()->GetCostWithProgress());
        }
        game.Save();
        game.LeaveIn(left.path);
    }
}

TEST(NewsTest, WhatComesEachDayLeavesTimeForAnother) {
    FestivalGame game(FestivalGame::Day::LongBefore);
    game.CloseAll();
    game.PassPeace();
    game.CloseAll();
    game.PassPeace();
    std::vector<std::string> told;
    const auto tell = [&](const std::string& what, News::Rank rank) {
        // The callback runs after this call has returned, so it holds its own copy of the name;
        // the list it writes to lives as long as the test.
        Service<News>().Tell(what, rank, [&told, what] {
            told.push_back(what);
            return Service<IWindowManager>().Show<MessageWindow>();
        });
    };
    // The wish is told first, yet the gift must be shown first: the rank decides, not the order of
    // telling.
    tell("wish", News::Rank::Wish);
    tell("gift", News::Rank::Day);
    game.Play(12);
    EXPECT_EQ(told, std::vector<std::string>{"gift"});
    game.CloseAll();
    // Nothing more may come in these 60, and by 60 + 70 = 130 the wish must have come.
    game.Play(60);
    EXPECT_EQ(told.size(), 1u) << "he has his peace";
    game.Play(70);
    EXPECT_EQ(told, (std::vector<std::string>{"gift", "wish"}));
}

TEST(NewsTest, NothingComesBetweenThePlayerAndHisMerges) {
    FestivalGame game(FestivalGame::Day::Begun, {}, "snow_2027_1");
    game.CloseAll();
    Service<GameScene>().LoadEvent(game.Data().LevelName);
    game.Travel();
    game.CloseAll();
    bool isTold = false;
    // No window is returned, so the flag alone tells that the news had its turn.
    Service<News>().Tell("test", News::Rank::Day, [&]() -> Window* {
        isTold = true;
        return nullptr;
    });
    // The quiet time is over before the check, so only the island can be what holds the news back.
    game.PassPeace();
    EXPECT_FALSE(isTold);
    Service<GameScene>().LoadCamp();
    game.Travel();
    game.CloseAll();
    game.PassPeace();
    EXPECT_TRUE(isTold);
}

} // namespace
} // namespace Purrfold
