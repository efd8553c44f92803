// The notifications that call the player back after leaving the game.
#pragma once

#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"
#include "engine/time/ServerTime.h"

namespace Purrfold {

struct ExitNotificationData {
    int Delay = 0;    // seconds from the moment of planning
    std::string Text; // a translation key
    std::string Icon;
    std::string AnalyticNotificationId; // its name in the table

    ServerTime DueTime() const; // when it is planned now
};

class ExitNotificationsLoader : public CatalogueLoader<ExitNotificationsLoader> {
public:
    ExitNotificationsLoader();

    const ExitNotificationData* Get(std::string_view analyticNotificationId) const {
        return _notifications.Find(analyticNotificationId);
    }
    const std::vector<ExitNotificationData*>& GetAll() const { return _notifications.InOrder(); }

private:
    NameMap<ExitNotificationData> _notifications;
};

} // namespace Purrfold
