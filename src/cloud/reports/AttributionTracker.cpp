#include "cloud/reports/AttributionTracker.h"

#include "cloud/reports/ReportJson.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "online/ServerData.h"

#include <cstdlib>

namespace Purrfold {

void AttributionTracker::Initialize() {
    if (std::exchange(_isInitialized, true)) return;
    if (const std::string& url = Service<ServerData>().TrackerUrl;
        !url.empty() && IGDPRService::IsAccepted()) {
        const char* key = std::getenv("PURRFOLD_TRACKER_KEY");
        const DeviceInfo& device = Service<Device>().Info();
        HttpRequest request = HttpRequest::Post(
            url, ToText({{"key", key ? key : ""}, {"user_id", device.userId}, {"event", "start"}}),
            "application/json");
        request.timeLimit = RealSeconds{30};
        Service<HttpClient>().Send(std::move(request));
    }
    SetReady();
}

} // namespace Purrfold
