/*
 * Follows a player through the change from spring to summer: what the end of a season pays, which
 * windows open, and how cat power decides whether there is a current season. The fixture records
 * window signals and the fake rewards as text, in order. The clock is set before Init, and the
 * signals are connected before it, because the first announcement already comes from there.
 */
#include "LiveTest.h"
#include "data/formats/StuffKinds.h"
#include "state/debts/Debts.h"
#include "state/outside/GameWindows.h"

using namespace Purrfold;

namespace {

// Spring 2026 ends and summer begins on the first of June. Both ask for 25 cat power.
struct SeasonTest : LiveTest {
    Lifetime life;
    std::string opened;

    SeasonTest() {
        auto& windows = context.Get<GameWindows>();
        life += windows.ShowSeasonAnnounce.Connect(
            [this](std::string_view season) { opened += std::string(season) + " "; });
        life += windows.ShowSeasonEnd.Connect(
            [this](std::string_view season) { opened += std::string(season) + "_end "; });
        MoveTo(Date(1, 5));
        NewPlayer().SetStarCount(10);
        Player().SetCatPower(25);
        Player().Init();
    }
    static std::shared_ptr<SeasonState> Current() { return Player().SeasonStates->GetCurrent(); }
};

TEST_F(SeasonTest, AtTheEndUnclaimedRewardsComeOnceAndTheNextSeasonBegins) {
    Current()->ChangeSubscription(true, SeasonSubscriptionType::PLATINUM);
    Current()->FinishedQuests.Set("spring_2026_1", true);
    const auto done = std::make_shared<QuestState>(); // its button still says so
    done->Name = "spring_2026_3";
    done->Status = QuestStatus::FINISHED;
    // The third quest is not among the finished ones; only its state says so, and that must be
    // enough for its rewards to be paid.
    Current()->Quests = {done};
    Current()->FreeRewardClaimedQuests = {"spring_2026_1"};
    // With platinum, each of the two finished quests has three sides. The first has its free side
    // taken and the third its gold one, which leaves two each: 10 gems and the sun, 3 gems and the
    // carrot.
    Current()->PaidRewardClaimedQuests = {"spring_2026_3"};
    MoveTo({Date(1, 6).unixMilliseconds - 1});
    EXPECT_EQ(Current()->Name, "spring_2026");
    EXPECT_EQ(rewards.given, "");
    // The season ends while nothing can be handed over, so the rewards wait as debts through a
    // reload. The second round of reload and settling must add nothing.
    rewards.isCampOpen = false;
    MoveTo(Date(1, 6));
    EXPECT_EQ(Current()->Name, "summer_2026");
    EXPECT_EQ(rewards.given, "");
    Reload();
    rewards.isCampOpen = true;
    SettleDebts();
    Reload();
    SettleDebts();
    EXPECT_EQ(rewards.given, "money:GEMS:10 | item:sun_3 x 1 | money:GEMS:3 | item:carrot_3 x 1 | ");
    EXPECT_EQ(opened,
              "spring_2026_season spring_2026_end summer_2026_season spring_2026_end spring_2026_end ")
        << "the end is told at each start until the player has seen it";
}

TEST_F(SeasonTest, ThePassOutlastsADipOfCatPower) {
    Current()->ChangeSubscription(true, SeasonSubscriptionType::GOLD);
    Player().BoosterStates.Add(StuffBooster("boost_cat_speed"));
    // 24 is one short of what spring asks, so there is no current season, yet the pass and its
    // booster stay in the save until the power returns.
    Player().IncreaseCatPower(-1);
    EXPECT_FALSE(Current());
    Reload();
    EXPECT_EQ(Player().BoosterStates.Count(), 1u);
    Player().IncreaseCatPower(1);
    ASSERT_TRUE(Current());
    EXPECT_EQ(Current()->SeasonSubsType(), SeasonSubscriptionType::GOLD);
}

TEST_F(SeasonTest, ASeasonIsAnnouncedUntilCatPowerBringsIt) {
    Player().SetCatPower(20);
    MoveTo(Date(1, 6));
    EXPECT_FALSE(Current());
    EXPECT_EQ(opened, "spring_2026_season summer_2026_season ");
    // The change of cat power alone brings the season; the clock does not move again.
    Player().SetCatPower(25);
    EXPECT_EQ(Current()->Name, "summer_2026");
}

TEST_F(SeasonTest, QuestsFollowTheTablesOrder) {
    const auto& quests = SeasonQuestLoader::Instance();
    EXPECT_TRUE(Current()->IsNext(*quests.Get("spring_2026_1")));
    Current()->FinishedQuests.Set("spring_2026_1", true);
    EXPECT_EQ(Current()->GetNext(), quests.Get("spring_2026_2"));
    // A quest under way blocks the next one, even though the table's order would allow it.
    Current()->Quests.push_back(std::make_shared<QuestState>());
    EXPECT_FALSE(Current()->IsNext(*quests.Get("spring_2026_2")));
}

TEST_F(SeasonTest, APassFromTheTimeOfOnePassIsGold) {
    SeasonState season;
    ASSERT_TRUE(FromJson(R"({"Name":"spring_2026","SeasonSubsType":77})", season));
    EXPECT_EQ(season.SeasonSubsType(), SeasonSubscriptionType::NONE);
    // An older save has only the flag and no type, and is read as gold. The unknown type above is
    // read as no pass.
    ASSERT_TRUE(FromJson(R"({"Name":"spring_2026","Subscribed":true,"SeasonSubsType":0,"IAPRequestID":"x"})",
                         season));
    EXPECT_EQ(season.SeasonSubsType(), SeasonSubscriptionType::GOLD);
}

} // namespace
