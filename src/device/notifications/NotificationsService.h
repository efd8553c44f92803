// Calls the player back for what he waits for. While he is away the desktop holds a notification for each
// thing that will be ready; as soon as he is here again all of them go.
#pragma once

#include "device/notifications/LocalNotifications.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

// Known to the reports, and saved in what is planned.
enum class LocalNotificationsIds {
    RECOVERY_POWER_TO_MAX = 1,
    ALL_CATS_IN_CAMP_WAKE_UP = 2,
    EVENT_ANNOUNCEMENT = 3,
    EVENT_START = 4,
    EVENT_ABOUT_TO_END = 5,
    SUBSCRIPTION_REWARD_READY = 6,
    TIMED_CHESTS = 7,
    EXIT_NOTIFICATION = 8,
};

class NotificationsService final : public GameService<> {
public:
    void Initialize() override;

private:
    void Leave();
    void Report(const LocalNotification& notification) const;

    Lifetime _life;
};

// All that would be shown to a player who leaves now, in the order of its time.
std::vector<LocalNotification> PlanNotifications();

} // namespace Purrfold
