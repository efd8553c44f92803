// What a player who leaves is called back for.
#include "RoadGame.h"
#include "data/formats/CatalogueLookups.h"
#include "device/notifications/NotificationsService.h"
#include "engine/files/Resources.h"
#include "online/IOnlineService.h"
#include "state/Clock.h"
#include "state/outside/Reporting.h"
#include "state/settings/SettingsPreset.h"

#include <fstream>

using namespace Purrfold;

namespace {

// The device's own clock is three hours late.
struct RightClock final : ServerClock {
    // Three hours are 10,800 seconds. Code that mixes this clock with the device's is wrong by
    // that much, and the tests can see it.
    ServerTime Now() const override { return ServerClock::Now().PlusSeconds(3 * 3600); }
};

// A player with something to wait for in each way the first test asks about: power not yet full, a
// chest being opened, and stars enough for the festival. Both clocks are set before the services
// start and the first frames are played, so that no time is taken from the wrong one.
struct LeavingPlayer : RoadGame {
    LeavingPlayer() {
        constexpr std::int64_t christmas = 1'798'200'000'000; // 25.12.2026, 12:00
        Service<Clocks>().SetWall({christmas});
        context.Bind<ServerClock>(std::make_unique<RightClock>());
        Service<IOnlineService>().Initialize();
        Play(1);
        Start("Camp");
        Player().SetStarCount(10);
        Player().SetPower(10);
        Player().SetLastPowerTime(Now().unixMilliseconds);
        Player().TimedChest.AddChest("chest_2");
        // The chest keeps place 0, and the test buys it out by that number later.
        Player().TimedChest.OpenChest(0);
        Service<NotificationsService>().Initialize();
    }
    static const std::vector<LocalNotification>& Planned() { return Service<LocalNotifications>().Planned(); }
    // Compares with the translated text, since that is what a planned notification holds. The
    // pointer leads into the plan itself, so it must not be kept once the plan is made anew; it is
    // null if nothing has this text.
    static const LocalNotification* Find(const char* text) {
        const auto found = std::ranges::find(Planned(), Translate(text), &LocalNotification::text);
        return found == Planned().end() ? nullptr : &*found;
    }
};

TEST(NotificationTest, APlayerIsCalledBackForWhatHeWaitsFor) {
    LeavingPlayer game;
    // Losing the focus stands for leaving the game, and this is when the plan is made.
    game.stage.TellFocus(false);
    const auto hoursUntil = [](const char* text) {
        const LocalNotification* found = LeavingPlayer::Find(text);
        // With -1 for a missing one, a check for more than 0.1 asks two things: that it is
        // planned, and that it is over six minutes away.
        if (!found) return -1.0;
        return double(found->time.unixMilliseconds - Service<Clocks>().Wall().unixMilliseconds) / 3'600'000;
    };
    EXPECT_GT(hoursUntil("recovery_power_to_max_notification_text"), 0.1);
    EXPECT_GT(hoursUntil("timed_chest_notification_text"), 0.1);
    EXPECT_GT(hoursUntil("event_announce_notification_text"), 0.1);
    // Counted on the device's clock, where the plan must be right. A time taken from the server's
    // clock unchanged would give 24 + 3 = 27 hours.
    EXPECT_NEAR(hoursUntil("exit_notice_day_1"), 24, 0.01);
    EXPECT_EQ(hoursUntil("subscription_reward_ready_notification"), -1); // he has none
    // Soonest first, and the badges then count 1, 2, 3 in that same order.
    EXPECT_TRUE(std::ranges::is_sorted(LeavingPlayer::Planned(), {}, &LocalNotification::time));
    for (int place = 0; const LocalNotification& one : LeavingPlayer::Planned())
        EXPECT_EQ(one.badge, ++place);
    EXPECT_EQ(LeavingPlayer::Find("timed_chest_notification_text")->payload, R"({"notice_id":"7"})");

    // The reports hear which one was shown.
    struct Heard final : IGameLogging {
        std::vector<std::string> shown;
        void OnAnyEvent(std::string_view name, const LogValues& values) override {
            if (name == "[notification] notice_send")
                shown.push_back(std::get<std::string>(values.at("id_notice")));
        }
    } heard;
    // The listener is a local of this test, so it is taken out again below before it goes out of
    // scope.
    game.context.Lend<IGameLogging>(&heard);
    // Calls what the device would call on showing them. The reports must carry the id, not the
    // text the player reads.
    for (const char* text : {"timed_chest_notification_text", "exit_notice_day_1"})
        Service<LocalNotifications>().received(*LeavingPlayer::Find(text));
    game.context.Lend<IGameLogging>(nullptr);
    ASSERT_EQ(heard.shown.size(), 2u);
    EXPECT_EQ(heard.shown[0], "timed_chests");
    EXPECT_EQ(heard.shown[1], "exit_day_1");

    // Looked at anew each time: the power is full, the chest is open.
    game.stage.TellFocus(true);
    // Coming back clears the plan, so each later check sees only what the next leaving has put
    // there.
    EXPECT_TRUE(LeavingPlayer::Planned().empty());
    Player().SetPower(20);
    Player().TimedChest.BuyChest(0);
    Player().SetStarCount(0);
    game.stage.TellFocus(false);
    EXPECT_FALSE(LeavingPlayer::Find("recovery_power_to_max_notification_text"));
    EXPECT_FALSE(LeavingPlayer::Find("timed_chest_notification_text"));
    EXPECT_FALSE(LeavingPlayer::Find("event_announce_notification_text")) << "it is not open to him yet";

    // Without the setting even the reminders that depend on nothing else, such as the one after a
    // day, stay out.
    SettingsPreset::GameSettings().notifications = false;
    game.stage.TellFocus(false);
    EXPECT_TRUE(LeavingPlayer::Planned().empty());
}

TEST(NotificationTest, OneTableThatCanNotBeReadSpoilsNoOther) {
    LeavingPlayer game;
    std::filesystem::create_directories(game.folder / "more/Data");
    // The added folder is asked first, so this table stands in front of the real one. It has the
    // word "soon" where a number of seconds belongs.
    std::ofstream(game.folder / "more/Data/exit_notifications.csv") << "seconds,text,icon,id\nsoon,x,y,z\n";
    Service<Resources>().AddFirst(game.folder / "more");
    game.stage.TellFocus(false);
    // The chest's reminder comes from elsewhere and must still be planned.
    EXPECT_TRUE(LeavingPlayer::Find("timed_chest_notification_text"));
    EXPECT_FALSE(LeavingPlayer::Find("exit_notice_day_1"));
}

} // namespace
