/*
 * Checks how the daily quests and the calendar reward pass from one day to the next. Begin gives
 * the player cat power and then starts the manager. From there the tests shift the clock with Wait
 * and call Initialize or Init again, since that call looks at the day. A save followed by a load
 * plays the part of a restart.
 */
#include "quests/QuestTest.h"

#include "data/catalogue/QuestAims.h"
#include "data/settings/ConstantsProvider.h"
#include "engine/scene/Stage.h"
#include "quests/CalendarRewardManager.h"
#include "quests/DailyQuestManager.h"

namespace Purrfold {

namespace {

constexpr std::int64_t day = 86400;

struct Daily : QuestTest {
    DailyQuestManager& manager = Service<DailyQuestManager>();
    int announced = 0;

    Daily() {
        auto& bus = Service<SignalBus>();
        life += bus.Subscribe<DailyQuestsGenerated>([this](const auto&) { ++announced; });
        StartSettings();
    }
    // Cat power is set first because Initialize looks at it: with 1 there are no quests yet, with
    // 1000 there are five.
    void Begin(int catPower = 1000) {
        Player().SetCatPower(catPower);
        manager.Initialize();
    }
    std::string Today() const {
        std::string names;
        for (const QuestData* quest : manager.GetCurrentQuests())
            names += quest->Name + " ";
        return names;
    }
    void Reach(const QuestData& quest) {
        // Puts the aims one below their goal, so that a goal of 5 stands at 4 and a single report
        // reaches it.
        for (const auto& aim : manager.GetQuestState(quest)->Aims)
            aim->Count = aim->Proto->Count - 1;
        // Goes through the aims of the data, not of the state: the state is gone once the last
        // report completes the quest.
        for (const auto& aim : quest.Aims)
            WorldQuests::Instance().ProgressAim(aim->Code, Matching(*aim));
    }
    // A tag aim gets a list with its tag, an item aim the item's name; an aim of another kind is
    // reported without parameters.
    static AimParameters Matching(const QuestAim& aim) {
        if (const auto* tag = dynamic_cast<const QuestAimItemTagBase*>(&aim))
            return {std::vector<std::string>{tag->Tag}};
        if (const auto* item = dynamic_cast<const QuestAimItemBase*>(&aim)) return {item->Item};
        return {};
    }
};

} // namespace

TEST_F(Daily, BeginWithEnoughCatPower) {
    Begin(1);
    EXPECT_EQ(Today(), "");
    Player().SetCatPower(1000);
    Service<SignalBus>().Fire(CatPowerChangedSignal{1000});
    EXPECT_EQ(manager.GetCurrentQuests().size(), 5u);
    EXPECT_EQ(Player().DailyQuests.LastQuestDayNumber, 1);
    // The announcement is checked after a frame, and has to come once although the first
    // Initialize had no quests to give.
    Service<Stage>().Frame(RealSeconds{0.1});
    EXPECT_EQ(announced, 1);
}

TEST_F(Daily, AreTheSameUntilMidnight) {
    Begin();
    const std::string today = Today();
    const QuestData& first = *manager.GetCurrentQuests().front();
    Reach(first);
    EXPECT_EQ(manager.GetQuestState(first), nullptr); // it completes by itself
    EXPECT_EQ(manager.GetFinishedQuestsCount(), 1);

    Wait(-3600); // the clock is put right
    PlayerPersistence::Instance().SaveAsync().Result();
    PlayerPersistence::Instance().LoadAsync().Result();
    manager.Initialize();
    EXPECT_EQ(Today(), today);
    EXPECT_EQ(manager.GetFinishedQuestsCount(), 1);

    // With the hour that was taken back this is 82800 seconds after the start, and still it has to
    // be the next day.
    Wait(day);
    manager.Initialize();
    EXPECT_NE(Today(), today);
    EXPECT_EQ(manager.GetFinishedQuestsCount(), 0);
    EXPECT_EQ(Player().DailyQuests.LastQuestDayNumber, 2);
}

TEST_F(Daily, AreCountedByOtherQuests) {
    Quest("busy", "dq_complete,2");
    Play({". . ."});
    Begin();
    Reach(*manager.GetCurrentQuests().front());
    EXPECT_EQ(CountOf("busy"), 1);
}

TEST_F(Daily, WhatWasEarnedYesterdayIsPaidToday) {
    Begin();
    const QuestPointer earned = Player().DailyQuests.Quests.front();
    earned->Status = QuestStatus::FINISHED; // and then the game was killed
    PlayerPersistence::Instance().SaveAsync().Result();
    PlayerPersistence::Instance().LoadAsync().Result();
    Wait(day);
    // The status was set by hand, so nobody was told of it. Initialize has to complete yesterday's
    // quest and then count today's from 0.
    manager.Initialize();
    EXPECT_EQ(completed, std::vector<std::string>{earned->Name});
    EXPECT_EQ(manager.GetFinishedQuestsCount(), 0);
}

TEST_F(Daily, TheDaysBeginAnewAfterTheLast) {
    Begin();
    // Day 14 is the last one: after it comes 1, not 15.
    Player().DailyQuests.LastQuestDayNumber = 14;
    Wait(day);
    manager.Initialize();
    EXPECT_EQ(Player().DailyQuests.LastQuestDayNumber, 1);
    EXPECT_EQ(manager.GetCurrentQuests().size(), 5u);
}

TEST_F(Daily, TheCalendarGivesOncePerDay) {
    auto& calendar = Service<CalendarRewardManager>();
    int received = 0;
    life += calendar.received.Connect([&] { ++received; });
    Player().SetCatPower(1);
    calendar.Init();
    EXPECT_FALSE(calendar.IsReady());
    Player().SetCatPower(1000);
    const int before = Coins();
    calendar.Init();
    // A second call on the same day gives nothing more: 50 coins in all, not 100.
    calendar.Init();
    EXPECT_EQ(received, 1);
    EXPECT_EQ(Coins(), before + 50);
    EXPECT_EQ(Player().CalendarReward.LastRewardDayNumber, 1);
    Wait(3 * day); // missed days are lost
    // The number counts rewards, not days: it goes from 1 to 2 though three days went by.
    calendar.Init();
    EXPECT_EQ(Player().CalendarReward.LastRewardDayNumber, 2);
    Player().CalendarReward.LastRewardDayNumber = 28;
    Wait(day);
    calendar.Init();
    EXPECT_EQ(Player().CalendarReward.LastRewardDayNumber, 1);
}

} // namespace Purrfold
