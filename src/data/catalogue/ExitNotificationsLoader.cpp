#include "data/catalogue/ExitNotificationsLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

std::int64_t ExitNotificationData::GetDelay() const {
    return Service<ServerClock>().Now().UnixSeconds() + Delay;
}

ExitNotificationsLoader::ExitNotificationsLoader() {
    ReadTable("exit_notifications", [this](const RecordReader& row) {
        const std::string id = row.String(3);
        const std::string text = row.TextKey(1);
        _notifications.Set(id, ExitNotificationData{row.Int(0), text == "-" ? "" : text, row.String(2), id});
    });
}

} // namespace Purrfold
