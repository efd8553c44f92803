/*
 * Checks the life of a timed festival: how points turn into rewards, how the pass adds its premium
 * side, and when an event arrives, waits or leaves. The tests move the clock, change or update the
 * event, and compare the text of what was given. Given empties that text on reading, so the order
 * of the checks matters. An event that was attended outlives its end date until its finish is
 * confirmed.
 */
#include "LiveTest.h"
#include "data/catalogue/EventShopLoader.h"
#include "engine/files/SafeFile.h"
#include "state/debts/Debts.h"
#include "state/events/EventEnding.h"
#include "state/outside/ProgressSaver.h"
#include "state/save/SaveFile.h"

using namespace Purrfold;

namespace {

struct EventTest : LiveTest {
    PlayerJState* player = nullptr;
    int rewarded = 0;
    Connection rewards_;

    EventTest() {
        // Two festivals on the same island, one after the other. The second reward has no premium side.
        Table("events",
              Header + Row("may", "3.5.2026,1.6.2026,1.5.2026") + Row("june", "3.6.2026,1.7.2026,1.6.2026"));
        // The fourth of May lies inside the first festival and five stars is exactly what its row
        // asks, so Init leaves the player holding "may".
        MoveTo(Date(4, 5));
        player = &NewPlayer();
        player->SetStarCount(5);
        player->Init();
        rewards_ = EventState::RewardGivenEvent().Connect([this](EventState&) { ++rewarded; });
    }
    // Null when the list holds no such event; several tests rely on that.
    std::shared_ptr<EventState> Event(const char* name = "may") const {
        return Player().EventStates->FindByName(name);
    }
    std::string Given() { return std::exchange(rewards.given, ""); }

private:
    const std::string Header =
        "name,level,start,end,announce,stars,cat_power,a,b,colour,c,d,preset,free,premium,"
        "doubled,cost,respin,progress,max,bring\n";
    // Free rewards wait at 10, 25 and 50 points, premium ones at 10 and 50 only.
    static std::string Row(const std::string& name, const std::string& dates) {
        return name + ",event_festival," + dates +
               ",5,0,-,-,#FFFFFF,-,-,0,\"10:coins_100\n25:gems_3\n50:coins_300\",\"10:gems_10\n50:coins_"
               "500\",3,"
               "gems:20,gems:10,gems:5,gems:30,gems:10\n";
    }
};

TEST_F(EventTest, PointsEarnEachRewardOnce) {
    std::string heard;
    const auto progress =
        Event()->ProgressEvent.Connect([&](int points) { heard += std::to_string(points) + " "; });
    // 30 points pass the targets at 10 and 25 in one step, which raises the reward event once.
    // Setting 30 again neither pays nor notifies.
    Event()->SetProgress(30);
    Event()->SetProgress(30);
    EXPECT_EQ(Given(), "money:COINS:100 | money:GEMS:3 | ");
    Event()->SetProgress(40);
    EXPECT_EQ(Given(), "");
    EXPECT_EQ(heard, "30 40 ");
    EXPECT_EQ(rewarded, 1);

    Event()->SetSubscribed(true);
    // The pass comes late, so the premium side of the target at 10 is caught up here; 50 is not
    // reached yet. The second call must find nothing left to give.
    Event()->UpdatePremiumRewardsOnSubscription();
    Event()->UpdatePremiumRewardsOnSubscription();
    EXPECT_EQ(Given(), "money:GEMS:10 | ");
    Reload();
    EXPECT_EQ(Given(), "");
    Event()->SetProgress(60);
    EXPECT_EQ(Given(), "money:COINS:300 | money:COINS:500 | ");
    EXPECT_TRUE(Event()->IsAllTargetsComplete());
}

TEST_F(EventTest, WhatCouldNotBeGivenStaysOwed) {
    // With the camp closed the reward is marked as received yet stays a debt. The debt survives a
    // reload and a settling that cannot pay, and is paid once when the camp opens.
    rewards.isCampOpen = false;
    Event()->SetProgress(10);
    EXPECT_TRUE(Event()->Rewards.at(10).Recieved); // for good
    EXPECT_EQ(Given(), "");
    Reload();
    SettleDebts();
    rewards.isCampOpen = true;
    Reload();
    SettleDebts();
    EXPECT_EQ(Given(), "money:COINS:100 | ");
    Reload();
    SettleDebts();
    EXPECT_EQ(Given(), "");
}

TEST_F(EventTest, WhatAnEarlierVersionHadNotGivenComesOnceThoughTheSaveIsReadTwice) {
    Event()->SetProgress(10);
    Event()->Rewards.at(10).Recieved = false;
    Given();
    Wait(PlayerPersistence::Instance().SaveAsync());
    // No Init follows this load. Reload then saves, loads again and starts the player, and the
    // coins must still come only once.
    Wait(PlayerPersistence::Instance().LoadAsync());
    Reload();
    EXPECT_EQ(Given(), "money:COINS:100 | ");
}

TEST_F(EventTest, AfterACrashNothingIsGivenAgain) {
    context.Bind<ProgressSaver>(std::make_unique<LocalProgressSaver>());
    Event()->SetProgress(10);
    Service<Stage>().Frame({2}); // the save that this asked for
    // Loads without saving first, so only what the frame above wrote survives. Given has not been
    // read yet, so the single 100 coins covers the time before and after the crash.
    Wait(PlayerPersistence::Instance().LoadAsync());
    Player().Init();
    EXPECT_EQ(Event()->Progress(), 10);
    EXPECT_EQ(Given(), "money:COINS:100 | ");
}

TEST_F(EventTest, AnAttendedEventWaitsForItsSpins) {
    MoveTo(Date(1, 6));
    Player().EventStates->UpdateStates();
    EXPECT_FALSE(Event()); // never attended
    // June is announced from the first, so it can take points before its start on the third. With
    // them it turns to spin time at its end, where "may" simply left.
    Event("june")->SetProgress(10);
    MoveTo(Date(1, 7));
    EXPECT_TRUE(Event("june")->IsSpinTime());
    Event("june")->SetSubscribed(true);
    Given();
    EXPECT_EQ(EventEnding::BuyMissed(*Event("june"), Event("june")->Rewards.at(50), {}), SaleAnswer::Sold);
    EXPECT_EQ(Given(), "money:COINS:300 | money:COINS:500 | ") << "with the half of the pass";
    // Time alone does not remove it: the event stays until the finish is confirmed and the list is
    // updated once more.
    Player().EventStates->UpdateStates();
    ASSERT_TRUE(Event("june"));
    Event("june")->SetConfirmedFinish(true);
    Player().EventStates->UpdateStates();
    EXPECT_TRUE(Player().EventStates->IsEmpty());
}

// The player takes his time with the old event's spins and plays the new one meanwhile.
TEST_F(EventTest, TheOldEventsEndLeavesTheNewOnesBoardAlone) {
    Event()->SetProgress(10);
    MoveTo(Date(4, 6));
    Player().EventStates->UpdateStates();
    Service<Location>().SetLevel("event_festival");
    EXPECT_EQ(Player().EventStates->GetCurrentLevelEvent()->Name, "june");
    // Both festivals use the same level and so the same board file. Removing the old event must
    // not delete the board that the new one is played on.
    const SaveFile board("level_event_festival");
    ASSERT_TRUE(SafeFile(board.Path()).Write("{}"));
    Event()->SetConfirmedFinish(true);
    Player().EventStates->UpdateStates();
    EXPECT_FALSE(Event());
    EXPECT_TRUE(board.Exists());
}

TEST_F(EventTest, AClockThatIsBehindForAVisitLeavesTheIslandAsItIs) {
    for (const bool hasEarned : {false, true}) {
        MoveTo(Date(4, 6));
        Player().EventStates->UpdateStates();
        Event("june")->SetEntered();
        if (hasEarned) Event("june")->SetProgress(10);
        const SaveFile board("level_event_festival");
        ASSERT_TRUE(SafeFile(board.Path()).Write("{}"));
        // On the fourth of May the table offers "may" and june has not begun. Following the clock
        // alone would swap the events and lose the board, for a player who only entered as much as
        // for one with points.
        for (const ServerTime day : {Date(4, 5), Date(5, 6)}) { // in the time of an earlier one, and back
            MoveTo(day);
            Player().EventStates->UpdateStates();
            Frames();
            ASSERT_TRUE(Event("june"));
            EXPECT_FALSE(Event("may"));
            EXPECT_TRUE(board.Exists()) << hasEarned;
        }
    }
}

TEST_F(EventTest, AClockThatIsAheadForAVisitTakesNeitherThePassNorTheEventThatRuns) {
    Event()->SetSubscribed(true); // and no reward is earned yet
    MoveTo(Date(4, 6));
    Reload();
    Event("june")->SetEntered();
    MoveTo(Date(5, 5)); // right again
    Reload();
    ASSERT_TRUE(Event());
    EXPECT_TRUE(Event()->Subscribed());

    Player().EventStates->Forget(Event());
    MoveTo(Date(6, 5)); // the next day
    Reload();
    EXPECT_TRUE(Event()) << "though one that he has entered lies ahead";
}

TEST_F(EventTest, StarsBringAnEventThatWaitsForThem) {
    Player().EventStates->Silent().clear();
    Player().SetStarCount(4);
    Player().EventStates->UpdateStates();
    EXPECT_FALSE(Event());
    Player().SetStarCount(5);
    EXPECT_TRUE(Event());
}

TEST_F(EventTest, EachSpinCostsMoreUpToTheTop) {
    for (const auto& [spins, gems] : {std::pair(0, 20), {1, 10}, {2, 15}, {5, 30}, {50, 30}}) {
        // The first spin has its own price of 20. After that the price is 10 + 5 * (spins - 1), at
        // most 30: two spins give 15, five give 30, and fifty still give 30.
        Event()->SpinCounter = spins;
        EXPECT_EQ(GetGemsCost(Event()->GetCostWithProgress()), gems) << spins;
    }
}

TEST_F(EventTest, AShopsGiftComesBackAndAVideoBringsItAtOnce) {
    Service<Location>().SetLevel("event_festival");
    const EventShopItemData& sun = *EventShopLoader::Instance().Get("sun_3"); // every four hours
    int told = 0;
    EXPECT_TRUE(Event()->IsFree(sun));
    const auto free = Event()->ShopFreeItemEvent.Connect([&] { ++told; });
    // Taking the gift is itself told to listeners, so told is 1 before any waiting. The second
    // call comes when the four hours are up, to the second.
    Event()->GetShopItemState("sun_3").Purchase();
    EXPECT_EQ(told, 1);
    Pass(4 * Hour - 1);
    EXPECT_FALSE(Event()->IsFree(sun));
    Pass(1);
    EXPECT_TRUE(Event()->IsFreeItemAvailable());
    EXPECT_EQ(told, 2);

    Event()->GetShopItemState("sun_3").Purchase();
    Pass(10);
    Event()->GetShopItemState("sun_3").WatchAds();
    EXPECT_TRUE(Event()->IsFree(sun));
    Reload();
    EXPECT_TRUE(Event()->IsFree(sun));

    Event()->GetShopItemState("sun_3").Purchase();
    Service<Location>().SetLevel("Camp"); // where the next start finds him
    Reload();
    told = 0;
    // The wait must also run out in the camp. If the handler connected before the reload were
    // still heard, told would reach 2 here.
    const auto later = Event()->ShopFreeItemEvent.Connect([&] { ++told; });
    Pass(4 * Hour);
    EXPECT_EQ(told, 1);
}

} // namespace
