/*
 * Plans what to tell the player while he is away. Losing focus or quitting leads to Leave, which
 * drops the old plan and schedules a new one from the current state; regaining focus cancels it.
 * PlanNotifications asks each maker for its moment, adds the rows from the configuration, sorts by
 * time and numbers the result. Moments are in server time and become device time in Make. When a
 * notice is shown during the game, its payload leads back to the name for the reports.
 */
#include "device/notifications/NotificationsService.h"

#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/ExitNotificationsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/EnumParser.h"
#include "data/settings/ConstantsProvider.h"
#include "engine/scene/Stage.h"
#include "level/PowerReplenishment.h"
#include "state/Clock.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

namespace {

using When = std::optional<ServerTime>;
using Payload = nlohmann::ordered_json;

// ---- What he may wait for, and when it is ready

When AllCatsAwake() {
    // Zero or less means there is no such moment to wait for.
    const std::int64_t seconds = Player().WakeupAllCatsBacktime;
    return seconds > 0 ? When(ServerTime::FromUnixSeconds(seconds)) : std::nullopt;
}

// The next moment of this kind among the events that the player can take part in: he sails there from home.
template <class MomentOf> When NextOfEvents(MomentOf momentOf) {
    When next;
    if (!Player().IsCampEnabled) return next;
    for (const EventData* event : EventsLoader::Instance().GetAll()) {
        // Moments that have passed are skipped one by one, so an event that has already started
        // can still supply its end. Of those ahead, the earliest wins.
        const ServerTime moment = momentOf(*event);
        const bool isForHim = Player().StarCount() >= event->StarsToEnable;
        if (isForHim && moment > Now() && (!next || moment < *next)) next = moment;
    }
    return next;
}
When EventAnnounced() {
    return NextOfEvents([](const EventData& event) { return event.AnnounceDate; });
}
When EventStarts() {
    return NextOfEvents([](const EventData& event) { return event.StartDate; });
}
When EventIsAboutToEnd() {
    const int hours = Service<IConstantsProvider>().Get().HoursBeforeEndEvent;
    // With 3 hours and an end at 20:00 the moment is 17:00. After 17:00 this event has nothing
    // more to announce here.
    return NextOfEvents([hours](const EventData& event) { return event.EndDate.PlusSeconds(-3600 * hours); });
}

When SubscriptionPays() {
    When next;
    // Picks the earliest reward of all subscriptions; those without a next one are passed over.
    for (const auto& [_, subscription] : Player().Subscriptions)
        if (const auto seconds = subscription->NextSubscriptionRewardUTCSeconds())
            if (const auto time = ServerTime::FromUnixSeconds(*seconds); !next || time < *next) next = time;
    constexpr int morning = 9 * 3600; // its days begin at midnight, and that wakes nobody
    // A reward due at 00:00 is told at 09:00 of the same day, while one due at 14:00 keeps its
    // time, as the later of the two counts.
    return next ? When(std::max(*next, LocalMidnight(*next).PlusSeconds(morning))) : next;
}

When ChestOpens() {
    const std::int64_t left = Player().TimedChest.GetTimeLeft();
    // The time left is in milliseconds and can be added as it is.
    return left > 0 ? When(ServerTime{Now().unixMilliseconds + left}) : std::nullopt;
}

// Ties a kind of notification to its text and to the function that finds its moment; no value from
// that function means nothing to plan.
struct NotificationMaker {
    LocalNotificationsIds id;
    std::string_view name; // in the reports
    std::string_view text;
    When (*when)();
};
using enum LocalNotificationsIds;
// Both planning and reporting go through this table, so a new kind needs just its row. The id goes
// into the payload as a number, and NameIn turns it back into the name.
constexpr NotificationMaker makers[] = {
    {RECOVERY_POWER_TO_MAX, "recovery_power_to_max", "recovery_power_to_max_notification_text",
     &PowerReplenishment::FullAt},
    {ALL_CATS_IN_CAMP_WAKE_UP, "all_cats_in_camp_wake_up", "all_cats_in_camp_wakeup_notification_text",
     &AllCatsAwake},
    {EVENT_ANNOUNCEMENT, "event_announcement", "event_announce_notification_text", &EventAnnounced},
    {EVENT_START, "event_start", "event_start_notification_text", &EventStarts},
    {EVENT_ABOUT_TO_END, "event_about_to_end", "event_end_notification_text", &EventIsAboutToEnd},
    {SUBSCRIPTION_REWARD_READY, "subscription_reward_ready", "subscription_reward_ready_notification",
     &SubscriptionPays},
    {TIMED_CHESTS, "timed_chests", "timed_chest_notification_text", &ChestOpens},
};

// ---- The notification

// The device's clock may be wrong: the time until then counts.
LocalNotification Make(ServerTime time, std::string_view text, const Payload& payload) {
    // If the server says 12:00 and the device 12:10, a chest ready at 13:00 is 60 minutes ahead
    // and is set for 13:10 on the device, which is the right moment.
    const std::int64_t ahead = time.unixMilliseconds - Now().unixMilliseconds;
    return {.title = Translate("default_notification_title"),
            .text = Translate(text),
            .time = {Service<Clocks>().Wall().unixMilliseconds + ahead},
            .payload = payload.dump()};
}

std::string NameIn(const std::string& payload) {
    // Parsed without exceptions: broken JSON gives a value that is no object, and so an empty id.
    const auto json = Payload::parse(payload, nullptr, false);
    const std::string id = json.is_object() ? json.value("notice_id", "") : "";
    const auto* maker =
        std::ranges::find_if(makers, [&](const auto& one) { return std::to_string(int(one.id)) == id; });
    // An id outside the table, such as one from a configured row, is reported as it stands.
    return maker == std::end(makers) ? id : std::string(maker->name);
}

} // namespace

std::vector<LocalNotification> PlanNotifications() {
    constexpr std::int64_t soon = 1; // second
    std::vector<LocalNotification> planned;
    for (const NotificationMaker& maker : makers)
        Guard("NotificationsService", [&] {
            const When when = maker.when();
            // Counts in whole seconds: 1 second ahead is dropped, 2 are planned. The player has
            // only just left, so he need not be told of it.
            if (when && when->UnixSeconds() - NowSeconds() > soon)
                planned.push_back(
                    Make(*when, maker.text, Payload{{"notice_id", std::to_string(int(maker.id))}}));
        });
    Guard("NotificationsService", [&] {
        // These rows bring their own due time and their own id for the reports, and are not held
        // to the limit above.
        for (const ExitNotificationData* row : ExitNotificationsLoader::Instance().GetAll())
            planned.push_back(Make(row->DueTime(), row->Text,
                                   {{"config_notice_id", "1"}, {"notice_id", row->AnalyticNotificationId}}));
    });
    // Sorted before numbering, so that badge 1 is the first to appear. Stable, so that equal times
    // keep the order in which they were added.
    std::ranges::stable_sort(planned, {}, &LocalNotification::time);
    for (int badge = 0; LocalNotification & notification : planned)
        notification.badge = ++badge;
    return planned;
}

void NotificationsService::Initialize() {
    auto& desktop = Service<LocalNotifications>();
    auto& stage = Service<Stage>();
    _life += stage.focusChanged.Connect([this, &desktop](bool hasFocus) {
        if (hasFocus)
            desktop.CancelAll();
        else
            Leave();
    });
    _life += stage.quitting.Connect([this, &desktop] {
        // First the plan, then the handover: LeaveToDesktop passes on what Leave has just
        // scheduled, and with an empty plan it would leave nothing.
        Leave();
        desktop.LeaveToDesktop();
    });
    _life += desktop.received.Connect([this](const LocalNotification& shown) { Report(shown); });
    // The player is here now, so what an earlier run left behind is withdrawn.
    desktop.CancelAll();
    SetReady();
}

void NotificationsService::Leave() {
    auto& desktop = Service<LocalNotifications>();
    // Ahead of the checks below, so that switching notifications off also removes those planned
    // before.
    desktop.CancelAll();
    // The makers read the player's state, which is there only after loading.
    if (!PlayerPersistence::Instance().IsLoaded() || !SettingsPreset::GameSettings().notifications) return;
    auto planned = PlanNotifications();
    // The device's clock, as the planned times have already been converted to it.
    const std::int64_t now = Service<Clocks>().Wall().unixMilliseconds;
    for (const LocalNotification& one : planned)
        LogInfo("-- NotificationService add notification: " + one.text + " for time " +
                std::to_string((one.time.unixMilliseconds - now) / 1000) + " sec.");
    desktop.Schedule(std::move(planned));
}

void NotificationsService::Report(const LocalNotification& notification) const {
    Service<IGameLogging>().OnNotificationRecieve(NameIn(notification.payload));
}

} // namespace Purrfold
