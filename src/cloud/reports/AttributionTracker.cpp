#include "cloud/reports/AttributionTracker.h"

#include "cloud/reports/ReportJson.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "online/ServerData.h"

#include <cstdlib>

namespace Purrfold {

namespace {

void Tell(const char* event, const Json& details = Json::object()) {
    const std::string& url = Service<ServerData>().TrackerUrl;
    if (url.empty() || !IGDPRService::IsAccepted()) return;
    const char* key = std::getenv("PURRFOLD_TRACKER_KEY");
    Json report{{"key", key ? key : ""}, {"user_id", Service<Device>().Info().userId}, {"event", event}};
    report.update(details);
    HttpRequest request = HttpRequest::Post(url, ToText(report), "application/json");
    request.timeLimit = RealSeconds{30};
    Service<HttpClient>().Send(std::move(request));
}

} // namespace

void AttributionTracker::Initialize() {
    if (std::exchange(_isInitialized, true)) return;
    Tell("start");
    SetReady();
}

void AttributionTracker::PurchaseMade(const TrackedPurchase& purchase) {
    Tell("purchase", {{"price_amount_micros", purchase.priceMicros},
                      {"price_currency_code", purchase.isoCurrencyCode},
                      {"json", purchase.json},
                      {"signature", purchase.signature}});
}

} // namespace Purrfold
