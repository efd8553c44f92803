/*
 * Checks the player's own rules: power, cat power, level progress, timed chests, subscriptions,
 * payment statistics and settings. PlayerTest writes its tables and only then makes the player,
 * and the tests turn the fixture's clock to move through hours and days. The largest part deals
 * with subscriptions, which pay at most once for a local calendar day, whatever the time zone, the
 * summer time rules or a clock that is wrong for a while. Some of these tests send the state
 * through ToJson and FromJson, as if the game had been closed in between.
 */
#include "StateTest.h"
#include "state/money/Sale.h"
#include "state/settings/SettingsPreset.h"

using namespace Purrfold;

namespace {

struct PlayerTest : StateTest {
    PlayerJState& player;
    PlayerTest()
        : player(Prepare()) {}
    std::string Levels() const {
        std::string names;
        for (const auto& level : player.Levels)
            names += level->Name + " ";
        return names;
    }

private:
    PlayerJState& Prepare() {
        Table("levels", "name\nL1\nL2\nL3\n");
        Table("constants",
              "key,value\npower_max,100\ncamp_start_cells_count,35\nmax_subscription_duration_days,30\n");
        return NewPlayer();
    }
};

TEST_F(PlayerTest, PowerRisesToItsCapAndIsOnlySoldWhenSomeIsMissing) {
    player.SetPower(98);
    player.IncreasePower(5);
    EXPECT_EQ(player.Power(), 100);
    const MoneyList price{StuffMoney(MoneyName::GEMS, 10)};
    player.Money->SetMoneyValue(MoneyName::GEMS, 15);
    // At full power the sale counts as done but takes nothing: the 15 gems stay. The next one, at
    // 30, costs 10, and the 5 left do not pay for a third.
    EXPECT_EQ(player.BuyIncreasePowerToMax(price), SaleAnswer::Sold);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::GEMS), 15);
    player.SetPower(30);
    EXPECT_EQ(player.BuyIncreasePowerToMax(price), SaleAnswer::Sold);
    EXPECT_EQ(player.Power(), 100);
    player.SetPower(30);
    EXPECT_EQ(player.BuyIncreasePowerToMax(price), SaleAnswer::MoneyMissing);
    EXPECT_EQ(player.Power(), 30);
    EXPECT_EQ(player.Money->GetMoneyValue(MoneyName::GEMS), 5);
}

TEST_F(PlayerTest, ARewardForCatPowerMayRaiseItAgain) {
    reports.onAim = [&](std::string_view code) {
        if (code != "cat_power") return;
        reports.onAim = nullptr;
        player.IncreaseCatPower(10);
    };
    // The reward adds 10 while this call is still at work, and neither may overwrite the other: a
    // start of 5, plus 1 and 10, makes 16.
    player.IncreaseCatPower(1);
    EXPECT_EQ(player.CatPower(), 16);
}

TEST_F(PlayerTest, LevelsFollowTheTables) {
    EXPECT_EQ(player.GetNextLevel(), "L1");
    EXPECT_FALSE(player.UpdateLastLevel()); // first finish this one
    player.IncreaseCompleteLevelCount("L1");
    EXPECT_TRUE(player.UpdateLastLevel());
    EXPECT_EQ(Levels(), "L1 L2 ");
    EXPECT_EQ(player.Levels.CompletedLevels(), 1);

    player.Levels.Silent().back()->Name = "L3"; // before the tables had an L2
    player.SelectedLevel = "L3";
    // The missing L2 goes in at its place in the table, ahead of L3, and the selection moves back
    // to it.
    player.UpdateAllLevels();
    EXPECT_EQ(Levels(), "L1 L2 L3 ");
    EXPECT_EQ(player.SelectedLevel, "L2");

    player.Levels.Silent().back()->Name = "dropped";
    EXPECT_TRUE(player.UpdateLastLevel());
    EXPECT_EQ(Levels(), "L1 L2 dropped L3 ");

    // A dropped level holds nobody up, finished or not, and none comes twice.
    player.Levels.Silent().pop_back();
    player.Levels.Silent().back()->SetCount(1);
    EXPECT_TRUE(player.UpdateLastLevel());
    EXPECT_EQ(Levels(), "L1 L2 dropped L3 ");
    player.Levels.Silent().push_back(std::make_shared<LevelProgressState>("dropped too"));
    EXPECT_FALSE(player.UpdateLastLevel());
}

TEST_F(PlayerTest, OneChestOpensAtATimeOnTheServersClock) {
    TimedChest& chests = player.TimedChest;
    EXPECT_TRUE(chests.AddChest("chest_2", 1));
    // With no slot named the chest takes a free one: slot 0 here, since slot 1 is taken. Three
    // fill the row, and the fourth is refused.
    EXPECT_TRUE(chests.AddChest("chest_2"));
    EXPECT_TRUE(chests.AddChest("chest_3"));
    EXPECT_FALSE(chests.AddChest("chest_3"));
    EXPECT_TRUE(chests.OpenChest(0));
    EXPECT_FALSE(chests.OpenChest(1));
    Wait(10800);
    EXPECT_EQ(chests.GetChestState(0), ChestState::Opening);
    Wait(1);
    EXPECT_EQ(chests.GetChestState(0), ChestState::Ready);
    EXPECT_EQ(chests.GetChestState(1), ChestState::GetNow);
    EXPECT_EQ(chests.GetChestState(5), ChestState::None);
    chests.BuyChest(1);
    // Chest 0 is ready but not yet collected, so it still counts as opening until GetChest hands
    // it over.
    EXPECT_TRUE(chests.IsOpening());
    chests.GetChest();
    EXPECT_FALSE(chests.IsOpening());
    EXPECT_EQ(rewards.given, "item:chest_2 x 1 | item:chest_2 x 1 | ");
}

// Where the player is, until this goes.
struct TimeZone {
    // Changes the zone of the whole process, and tzset makes the C library read it. The member
    // before is initialized ahead of this body, though it is declared further down, so it holds
    // the old value.
    explicit TimeZone(const char* name) {
        ::setenv("TZ", name, 1);
        ::tzset();
    }
    ~TimeZone() {
        before ? ::setenv("TZ", before->c_str(), 1) : ::unsetenv("TZ");
        ::tzset();
    }
    std::optional<std::string> before =
        ::getenv("TZ") ? std::optional<std::string>(::getenv("TZ")) : std::nullopt;
};

// In this notation the offset counts westward, so CET-1 is one hour ahead of UTC. Summer time runs
// from the last Sunday of March to the last Sunday of October at 3.
constexpr const char* berlin = "CET-1CEST,M3.5.0,M10.5.0/3";
constexpr auto summerEnds = ServerTime::FromUnixSeconds(1'792'670'400);   // 22.10.2026, three days before
constexpr auto summerBegins = ServerTime::FromUnixSeconds(1'805'976'000); // 25.3.2027, three days before

TEST_F(PlayerTest, WhoComesEveryDayMissesNothingThatHeHasPaidForWhateverTheHour) {
    constexpr int hour = 3600;
    constexpr auto someDay = ServerTime::FromUnixSeconds(1'800'000'000);
    // The rule for cairo moves the clock at 0:00 on the last Friday of April, so that day has no
    // midnight for a day count to start from.
    constexpr auto midnightIsLeftOut = ServerTime::FromUnixSeconds(1'808'827'200); // on 30.4.2027
    constexpr const char* cairo = "EET-2EEST,M4.5.5/0,M10.5.4/24";
    for (const auto& [place, when] :
         {std::pair("UTC0", someDay), std::pair("PST8", someDay), std::pair("KST-9", someDay),
          std::pair("IST-5:30", someDay), std::pair(berlin, summerEnds), std::pair(berlin, summerBegins),
          std::pair(cairo, midnightIsLeftOut)})
        for (const double bought : {0.2, 12.0, 23.9}) {
            SCOPED_TRACE(std::string(place) + ", bought at " + std::to_string(bought));
            const TimeZone zone(place);
            const ServerTime today = LocalMidnight(when);
            clock.now = today.PlusSeconds(std::int64_t(bought * hour));
            PlayerJState somebody;
            somebody.AddSubscription({"subs", 1, 7});
            const auto subscription = somebody.GetSubscription("subs");
            somebody.CheckSubscriptions();
            EXPECT_EQ(subscription->DaysUsed, 0);
            int day = 0;
            // The hours are uneven, so that visits lie from 2 to 46 hours apart (22 then 0, 0 then
            // 22). Counting calendar days gives one payment for each visit; counting spans of 24
            // hours would not.
            for (const int comesAt : {21, 8, 12, 23, 22, 0, 22}) {
                // Midnight is worked out by the calendar from the first day, as 24-hour steps
                // would drift by an hour where summer time begins or ends.
                clock.now = LocalMidnight(today, ++day).PlusSeconds(comesAt * hour + 60);
                somebody.CheckSubscriptions();
                somebody.CheckSubscriptions();
                EXPECT_EQ(subscription->DaysUsed, day);
                EXPECT_EQ(subscription->DaysMissed(), 0);
            }
            EXPECT_FALSE(somebody.GetSubscription("subs"));
        }
}

// Only one of them knows that summer time has begun, or is over.
TEST_F(PlayerTest, TwoDevicesArePaidOnceADay) {
    constexpr int hour = 3600, days = 30;
    for (const auto& [other, bought] : {std::pair("CET-1", summerBegins), std::pair("CEST-2", summerEnds)}) {
        PlayerJState first;
        {
            const TimeZone zone(berlin);
            clock.now = LocalMidnight(bought).PlusSeconds(20 * hour);
            first.AddSubscription({"subs", 1, days});
        }
        std::string save = ToJson(first);
        for (int day = 1; day <= days; ++day) {
            Wait(24 * hour);
            // Each device starts from the save that the last one left. The first pays for the day;
            // the other three must see that and pay nothing.
            for (const char* place : {other, berlin, other, berlin}) {
                const TimeZone zone(place);
                PlayerJState here;
                ASSERT_TRUE(FromJson(save, here));
                const auto subscription = here.GetSubscription("subs");
                // After the thirtieth payment the subscription is gone from the save, and the
                // devices that follow find none.
                if (!subscription) continue; // all is paid
                here.CheckSubscriptions();
                EXPECT_EQ(subscription->DaysUsed, day) << place;
                save = ToJson(here);
            }
        }
    }
}

TEST_F(PlayerTest, ASubscriptionPaysOnceForEachDayOfAVisit) {
    const TimeZone zone("UTC0");
    clock.now = LocalMidnight(clock.now).PlusSeconds(12 * 3600);
    const SubscriptionOffer offer{"subs", 1, 7};
    player.AddSubscription(offer);
    const auto subscription = player.GetSubscription("subs");
    const auto payments = [&] {
        player.CheckSubscriptions();
        return subscription->DaysUsed;
    };
    constexpr int hour = 3600, day = 24 * hour;
    const auto untilNext = [&] { return *subscription->NextSubscriptionRewardUTCSeconds() - NowSeconds(); };
    Wait(hour);
    EXPECT_NEAR(untilNext(), 11 * hour, 1) << "then he is told that it is at the door";
    Wait(10 * hour);
    EXPECT_EQ(payments(), 0);
    Wait(hour);
    EXPECT_EQ(payments(), 1);
    EXPECT_EQ(payments(), 1);
    EXPECT_NEAR(untilNext(), day, 1);
    // Three days away bring one payment, not three: days without a visit are lost.
    Wait(3 * day);
    EXPECT_EQ(payments(), 2);
    // Three of the 7 days are left. With 7 more that is 10, within the table's 30; with 28 more it
    // would be 31.
    EXPECT_TRUE(subscription->CanBeBought(offer));
    EXPECT_FALSE(subscription->CanBeBought({"subs", 1, 28}));
    Wait(7 * day);
    payments();
    EXPECT_FALSE(player.GetSubscription("subs"));
}

// One visit by a wrong clock, with no server to tell the time, and then back.
TEST_F(PlayerTest, AWrongClockTakesNoDaysOfASubscription) {
    constexpr int day = 86400;
    const TimeZone zone("UTC0");
    clock.now = LocalMidnight(clock.now).PlusSeconds(day - 1000);
    for (const int daysAhead : {-20'000, -35, -2, 2, 365}) {
        PlayerJState bought, there, back;
        bought.AddSubscription({"subs", 1, 30});
        Wait(4 * day);
        // One payment after four days: 1 used, 3 missed, 26 of 30 left.
        bought.CheckSubscriptions();
        const int left = bought.GetSubscription("subs")->DaysLeft();
        EXPECT_EQ(left, 26);

        const ServerTime truth = std::exchange(clock.now, clock.now.PlusDays(daysAhead));
        clock.isTold = false;
        ASSERT_TRUE(FromJson(ToJson(bought), there));
        there.CheckSubscriptions();
        clock.now = truth;
        clock.isTold = true;
        ASSERT_TRUE(FromJson(ToJson(there), back));
        back.CheckSubscriptions();
        ASSERT_TRUE(back.GetSubscription("subs")) << daysAhead;
        EXPECT_EQ(back.GetSubscription("subs")->DaysLeft(), left) << daysAhead;
        // Read rather than fixed beforehand: the test demands that the wrong visit leaves the days
        // left unchanged, not how many payments it made. A day later exactly one more must follow.
        const int paid = back.GetSubscription("subs")->DaysUsed;
        Wait(day);
        back.CheckSubscriptions();
        EXPECT_EQ(back.GetSubscription("subs")->DaysUsed, paid + 1) << daysAhead;
    }
}

TEST_F(PlayerTest, WhatWasBoughtByAClockThatWasAheadBeginsTheNextDay) {
    for (const bool isTold : {false, true}) {
        clock.isTold = isTold;
        PlayerJState bought, loaded;
        const ServerTime truth = std::exchange(clock.now, clock.now.PlusDays(365));
        bought.AddSubscription({"subs", 1, 7});
        clock.now = truth;
        ASSERT_TRUE(FromJson(ToJson(bought), loaded));
        const auto subscription = loaded.GetSubscription("subs");
        // DaysLeft is one more than the payments still to come: 8 with seven ahead, 1 after the
        // seventh.
        for (int paid = 0; paid <= 7; ++paid) {
            loaded.CheckSubscriptions();
            EXPECT_EQ(subscription->DaysUsed, paid) << isTold;
            EXPECT_EQ(subscription->DaysLeft(), 8 - paid) << isTold;
            Wait(86400);
        }
    }
}

TEST_F(PlayerTest, DaysAreTheServersInUTC) {
    EXPECT_EQ(DayKey(ServerTime::FromUnixSeconds(1720051199)), "3.7.2024");
    EXPECT_EQ(DayKey(ServerTime::FromUnixSeconds(1720051200)), "4.7.2024");
    player.ActiveDaysWithoutIAP = {"14.1.2027", DayKey(Now())};
    player.RegisterPurchase(4.99);
    EXPECT_EQ(player.ActiveDaysWithoutIAP.size(), 1u);
    EXPECT_TRUE(player.IsPayer());
    Wait(86400);
    player.RegisterPurchase(0.99);
    EXPECT_TRUE(player.ActiveDaysWithoutIAP.empty());
    EXPECT_EQ(player.MaxUSDPayment(), 4.99);
}

TEST_F(PlayerTest, SettingsCompleteThemselvesFromTheDefaults) {
    std::filesystem::create_directories(folder / "Save");
    std::ofstream(folder / "SettingsPreset.json") << R"({"music":false,"tapConfirm":false,"language":3})";
    // Only music and language are saved, so tapConfirm comes from the preset, while the saved
    // values win over the preset's.
    std::ofstream(folder / "Save/Settings.json") << R"({"music":true,"language":6})";
    const SettingsPreset& settings = SettingsPreset::GameSettings();
    EXPECT_TRUE(settings.music);
    EXPECT_FALSE(settings.tapConfirm);
    EXPECT_EQ(settings.language, Language::Korean);
}

TEST_F(PlayerTest, WhoseLanguageTheGameLacksHearsTheDefaultOne) {
    std::filesystem::create_directories(folder / "Data");
    std::ofstream(folder / "Data/constants.csv") << "key,value\ndefault_language,fr\n";
    // Both can outrank LANG in the usual locale rules, and a value set on the machine would spoil
    // the cases.
    for (const char* overruling : {"LANGUAGE", "LC_MESSAGES"})
        unsetenv(overruling);
    struct Case {
        const char *device, *overruledBy;
        Language language;
    };
    for (const auto& [device, overruledBy, language] :
         {Case{"ja_JP.UTF-8", "", Language::French}, Case{"de_AT.UTF-8", "", Language::German},
          Case{"de_AT.UTF-8", "ko_KR.UTF-8", Language::Korean}}) {
        setenv("LANG", device, 1);
        setenv("LC_ALL", overruledBy, 1);
        // A new context for each case, so that the settings are worked out again; it copies the
        // fixture's Resources to find the same files.
        GameContext fresh;
        fresh.Bind(std::make_unique<Resources>(context.Get<Resources>()));
        fresh.Get<LogHub>().SetConsole(false);
        EXPECT_EQ(SettingsPreset::GameSettings().language, language) << device << " " << overruledBy;
    }
    setenv("LANG", "C", 1);
    unsetenv("LC_ALL");
}

} // namespace
