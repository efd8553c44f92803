// The season as the player meets it, tapped through in the whole game.
#include "SeasonGame.h"
#include "app/LoadingScenery.h"
#include "data/formats/StuffKinds.h"
#include "data/texts/TranslateManager.h"
#include "engine/ui/Label.h"
#include "liveops/season/SeasonBoosters.h"
#include "liveops/season/SeasonNews.h"
#include "liveops/season/SeasonQuest.h"
#include "liveops/season/SeasonShowcaseWindow.h"
#include "quests/QuestEnding.h"
#include "screens/quests/DailyFinishPopup.h"
#include "state/outside/Reporting.h"
#include "ui/Doors.h"
#include "ui/InFrame.h"

using namespace Purrfold;

namespace {

// One game is carried through the whole walk, and each block lives on what the one before left
// behind: a finished quest is needed for the free claim, the bought pass for the gold claim, the
// look ahead and the quest that is skipped last. The blocks can't change places.
TEST(SeasonScreenTest, FromTheAnnouncementToThePass) {
    SeasonGame game;
    game.WaitForNews("SeasonAnnounceWindow");
    ASSERT_TRUE(game.Find("SeasonAnnounceWindow"));
    game.SavePicture("season_announce");
    game.Tap("SeasonAnnounceWindow/Window/Buttons/Go");
    game.Play(2);
    EXPECT_TRUE(game.Season().AnnounceShown);
    game.SavePicture("season_window_new");

    // What a later quest wants is a secret; only its day is told.
    game.Tap(game.Step(2).NeedChild("Stone"));
    game.Play(0.3);
    EXPECT_TRUE(game.Need("Right/Info/Free/NotAvailable").IsActive());
    game.SavePicture("season_quest_later");
    game.Tap(Vec2{640, 60});
    game.Tap(game.Step(1).NeedChild("Stone"));
    game.Play(0.3);
    EXPECT_TRUE(game.Need("Right/Info/Free/Description").IsActive());
    game.SavePicture("season_quest_now");

    // Finished without playing it out. The windows are closed afterwards because the next tap goes
    // to the season's button on the main screen.
    game.FinishQuest();
    game.CloseWindows();
    game.SavePicture("season_hud_finished");
    game.Tap("Season");
    game.Play(2);
    ASSERT_TRUE(game.Season().FinishedQuests.Contains("winter_2026_1"));
    game.SavePicture("season_window_claim");
    // Read right before the claim, so that the difference below holds nothing but this reward.
    const int coins = Player().Money->GetMoneyValue(MoneyName::COINS);
    Object& claim = game.Step(1).NeedChild("Free/Claim");
    // The second tap on the same button must bring nothing. If it paid again, the purse would
    // stand at 200 more instead of 100.
    game.Tap(claim);
    game.Tap(claim);
    EXPECT_EQ(Player().Money->GetMoneyValue(MoneyName::COINS), coins + 100);

    game.Tap("SeasonWindow/Window/Body/Left/Pass");
    game.Play(1.5);
    game.SavePicture("season_showcase");
    game.Tap("SeasonShowcaseWindow/Window/Body/Platinum/Info");
    game.Play(1.5);
    game.SavePicture("season_buy");
    game.Tap("SeasonBuyWindow/Window/Close");
    game.Play(1);
    game.Tap("SeasonShowcaseWindow/Window/Body/Gold/Buy");
    game.Play(1);
    game.Tap("PretendPaymentWindow/Window/Buttons/Pay");
    game.Play(3);
    // Asserted, not just expected: the gold claim and the look at a later quest further down make
    // no sense without the pass.
    ASSERT_TRUE(game.Season().Subscribed());
    game.SavePicture("season_bought");
    // This window may or may not stand here, so it is looked for first and only then tapped away.
    if (game.Find("ReceivedWindow")) game.Tap("ReceivedWindow/Window/Buttons/Ok");
    game.Play(1);
    game.Tap("SeasonShowcaseWindow/Window/Close");
    game.Play(1);
    // Counted after the purchase is done, so that gems which came with it can't be mistaken for
    // the ten of the gold claim.
    const int gems = game.Gems();
    game.Tap(game.Step(1).NeedChild("Gold/Claim"));
    EXPECT_EQ(game.Gems(), gems + 10);

    game.Tap(game.Step(4).NeedChild("Stone")); // owners may read ahead
    game.Play(0.3);
    EXPECT_TRUE(game.Need("Right/Info/Paid/Description").IsActive());
    game.SavePicture("season_quest_ahead");
    game.Tap(Vec2{640, 60});

    // With a pass the next quest is there at once; skipping it costs once, however often it is tapped.
    ASSERT_EQ(game.Season().Quests.size(), 1u);
    // Both taps come before the one Yes that follows. The first quest was finished above, so the
    // one skipped here has to be winter_2026_2.
    game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
    game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1);
    EXPECT_TRUE(game.Season().FinishedQuests.Contains("winter_2026_2"));
    game.SavePicture("season_window_gold");
}

// Two quests are finished and neither is claimed. Then the clock jumps past the end, and what they
// would have paid has to turn up as bubbles at home, before the end window is even closed.
TEST(SeasonScreenTest, WhatWasNotClaimedComesHomeAtTheEndAndTheNextSeasonBegins) {
    SeasonGame game;
    game.CloseWindows();
    game.FinishQuest();
    Player().SeasonStates->GetCurrent()->FinishedQuests.Set("winter_2026_2", true); // pays a flower at home
    const std::size_t bubbles = World::Find()->bubbles.All().size();
    // One jump of 100 * 86400 = 8,640,000 seconds, a hundred days, which carries the game out of
    // this season and into the next.
    game.MoveWallClock(100 * 86400);
    game.Play(3);
    game.WaitForNews("SeasonEndWindow");
    ASSERT_TRUE(game.Find("SeasonEndWindow"));
    game.SavePicture("season_is_over");
    // Compared with the count from before the jump. That there are more is enough here; how many
    // each reward makes is left open.
    EXPECT_GT(World::Find()->bubbles.All().size(), bubbles);
    game.Tap("SeasonEndWindow/Window/Buttons/Ok");
    game.Play(2);
    EXPECT_EQ(game.Season().Name, "spring_2027");
    game.WaitForNews("SeasonAnnounceWindow");
    ASSERT_TRUE(game.Find("SeasonAnnounceWindow"));
    game.SavePicture("season_next");
}

// Five windows that belong to the season are piled up, then the season ends beneath them. Each has
// to go by itself, and a skip that was begun but not confirmed must cost nothing.
TEST(SeasonScreenTest, WhatSellsSomethingOfItClosesWithIt) {
    SeasonGame game;
    game.WaitForNews("SeasonAnnounceWindow");
    game.Tap("SeasonAnnounceWindow/Window/Buttons/Go");
    game.Play(2);
    // The pointer is copied out of the season's list while the season still runs, since the late
    // skip at the end needs the quest after the season is over.
    const QuestPointer quest = game.Season().Quests.at(0);
    const int gems = game.Gems();
    game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
    game.Play(1);
    // The booster's window and the showcase are opened by a call rather than a tap, because the
    // question about the skip is left unanswered and is to stay open along with them.
    ShowBoosterInfo(BoosterName::CAT_SPEED);
    SeasonPass::OpenShowcase(Player().SeasonStates->GetCurrent());
    game.Play(1.5);
    game.Tap("SeasonShowcaseWindow/Window/Body/Platinum/Info");
    game.Play(1.5);
    const std::vector<const char*> windows{"SeasonWindow", "MessageWindow", BoosterInfoWindow::Id,
                                           SeasonShowcaseWindow::Id, SeasonBuyWindow::Id};
    // Without this first round the second would also pass for a window that had never been opened.
    for (const char* window : windows)
        ASSERT_TRUE(game.Find(window)) << window;
    game.MoveTo(SeasonGame::Day::After);
    game.Play(4);
    for (const char* window : windows)
        EXPECT_FALSE(game.Find(window)) << window;
    // Skipping is tried once more from code, past the closed windows: the answer must be TooLate,
    // and the gems must still be what they were before the first tap on Skip.
    EXPECT_EQ(QuestEnding::SkipQuest(quest).Result(), QuestEnding::Skip::TooLate);
    EXPECT_EQ(game.Gems(), gems);
}

// Falling one point of cat power short must not end the season for this player. Its window still
// opens, but the quest can't be skipped, and the pass is still gold once the point is given back.
TEST(SeasonScreenTest, ADipOfCatPowerOnlyMakesItWait) {
    SeasonGame game;
    game.CloseWindows();
    game.Season().ChangeSubscription(true, SeasonSubscriptionType::GOLD);
    Player().IncreaseCatPower(-1);
    game.Play(1);
    game.SavePicture("season_hud_waits");
    game.Tap("Season");
    game.Play(1.5);
    ASSERT_TRUE(game.Find("SeasonWindow"));
    EXPECT_FALSE(game.Need("SeasonWindow/Window/Body/Left/Quest/Skip").IsActive());
    game.SavePicture("season_window_waits");
    Player().IncreaseCatPower(1);
    EXPECT_EQ(game.Season().SeasonSubsType(), SeasonSubscriptionType::GOLD);
}

// Turns two kinds of events into lines and drops the rest. A completed quest becomes type, id and
// gems in one line, such as "season winter_2026_1 12". The std::get calls throw when a value is
// kept as another type, so such a change shows up too.
struct HeardOfTheSeason final : IGameLogging {
    std::vector<std::string> lines;
    void OnAnyEvent(std::string_view name, const LogValues& values) override {
        if (name == "balance_spend") lines.push_back(std::get<std::string>(values.at("type")));
        if (name == "[season] quest_completed")
            lines.push_back(std::get<std::string>(values.at("quest_type")) + " " +
                            std::get<std::string>(values.at("quest_id")) + " " +
                            std::to_string(std::get<std::int64_t>(values.at("gems"))));
    }
};

TEST(SeasonScreenTest, ASkippedQuestIsReportedOnceWithItsPrice) {
    // Declared before the game and therefore destroyed after it, as the game is lent a plain
    // pointer to it.
    HeardOfTheSeason heard;
    SeasonGame game;
    game.WaitForNews("SeasonAnnounceWindow");
    game.Tap("SeasonAnnounceWindow/Window/Buttons/Go");
    game.Play(2);
    // Lent only now, so that events from the start and from the announcement don't get into the
    // list.
    game.context.Lend<IGameLogging>(&heard);
    game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
    game.Tap("SeasonWindow/Window/Body/Left/Quest/Skip");
    game.Play(1);
    game.Tap("MessageWindow/Window/Buttons/Yes");
    game.Play(1);
    game.context.Lend<IGameLogging>(nullptr);
    // The whole list is compared, order included: first the completion with its price of 12, then
    // the spending. A second report caused by the second tap would make it longer.
    EXPECT_EQ(heard.lines, (std::vector<std::string>{"season winter_2026_1 12", "quest_season_skip"}));
}

// Asks for the loading scene on twenty days in a row and gathers the answers by pointer. The
// season's own must be among them, but not alone, and a day without any scene would leave a null
// in the set.
TEST(SeasonScreenTest, ItsSceneStandsBetweenTwoPlacesUnlessAFestivalIsNear) {
    SeasonGame game;
    std::set<const Sprite*> scenes;
    for (int day = 0; day < 20; ++day) {
        scenes.insert(FindLoadingScene());
        game.MoveWallClock(86400);
    }
    EXPECT_TRUE(scenes.contains(Service<Sprites>().Find("season_winter")));
    EXPECT_GT(scenes.size(), 1u);
    EXPECT_FALSE(scenes.contains(nullptr));
}

// All windows of the season in long words and in short ones; the pictures are for the eye.
TEST(SeasonScreenTest, EveryWindowFitsInEveryLanguage) {
    SeasonGame game;
    game.CloseWindows();
    const auto season = Player().SeasonStates->GetCurrent();
    for (const char* quest : {"winter_2026_1", "winter_2026_2", "winter_2026_3"})
        season->FinishedQuests.Set(quest, true);
    // One of the three finished quests is claimed and two are not, so the windows have both states
    // to show.
    season->Claim(SeasonTrack::Free, "winter_2026_1");
    auto& windows = Service<IWindowManager>();
    const auto tell = [](StuffPointer stuff) {
        Service<Doors>().seasonStuff(stuff, {.asSeason = true, .asSeasonGold = true});
    };
    // Each entry opens its window from a screen that has just been cleared, so none may count on
    // another having run. The name becomes part of the picture's name, and a std::map goes through
    // them by name, not in the order written here.
    const std::map<std::string, std::function<void()>> all{
        {"window", [] { OpenSeason(); }},
        {"announce", [&] { windows.Show<SeasonAnnounceWindow>(); }},
        {"waits_for_power",
         [&] {
             // The power is low just while the announcement is being opened. It is put back at
             // once, so that the entries after this one find the player as he was.
             Player().SetCatPower(20);
             windows.Show<SeasonAnnounceWindow>();
             Player().SetCatPower(25);
         }},
        {"showcase", [&] { SeasonPass::OpenShowcase(season); }},
        {"gold",
         [&] {
             windows.Show<SeasonBuyWindow>({season, SeasonSubscriptionType::GOLD});
         }},
        {"end",
         [&] {
             const StuffList sent{std::make_shared<StuffItem>("chest_3", 1),
                                  std::make_shared<StuffItem>("sun_3", 1)};
             windows.Show<SeasonEndWindow>({season->Name, sent});
         }},
        {"booster", [] { ShowBoosterInfo(BoosterName::CAT_SPEED); }},
        {"about_cat", [&] { tell(std::make_shared<StuffCat>("bengal_4")); }},
        {"about_booster", [&] { tell(std::make_shared<StuffBooster>("boost_cat_speed")); }},
    };
    for (const char* language : {"German", "Russian", "Korean"}) {
        Service<ITranslateManager>().SetCulture(language);
        for (const auto& [name, open] : all) {
            SCOPED_TRACE(std::string(language) + " " + name);
            open();
            game.Play(1.5);
            // If nothing had opened, the loop below would have nothing to measure and would pass.
            ASSERT_FALSE(windows.GetWindows().empty());
            for (const Window* window : windows.GetWindows())
                if (window->WindowId() != DailyQuestFinishPopupWindow::Id)
                    ExpectInFrame(window->Owner()); // it slides in
            game.SavePicture("season_" + name + "_" + language);
            game.CloseWindows();
        }
    }
}

} // namespace
