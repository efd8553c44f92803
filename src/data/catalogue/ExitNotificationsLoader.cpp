/*
 * Fills a map of notifications keyed by the name in column 3, and works out on request when one
 * would be due, counting its delay from the server's present time.
 */
#include "data/catalogue/ExitNotificationsLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

ServerTime ExitNotificationData::DueTime() const {
    return Service<ServerClock>().Now().PlusSeconds(Delay);
}

ExitNotificationsLoader::ExitNotificationsLoader() {
    ReadTable("exit_notifications", [this](const RecordReader& row) {
        const std::string id = row.String(3);
        _notifications.Set(id, ExitNotificationData{row.Int(0), row.OptionalTextKey(1), row.String(2), id});
    });
}

} // namespace Purrfold
