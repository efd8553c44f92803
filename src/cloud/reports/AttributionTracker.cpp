/*
 * Posts a report to the tracker's address when the game starts and at each purchase. Both go
 * through one coroutine that checks address and consent, adds the common fields and sends. The
 * answer is not looked at, so a report that fails is not repeated.
 */
#include "cloud/reports/AttributionTracker.h"

#include "cloud/reports/ReportJson.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "engine/time/Farewell.h"
#include "online/ServerData.h"

#include <cstdlib>

namespace Purrfold {

namespace {

Task<> Tell(const char* event, Json details = Json::object()) {
    const std::string& url = Service<ServerData>().TrackerUrl;
    if (url.empty() || !IGDPRService::IsAccepted()) co_return;
    const char* key = std::getenv("PURRFOLD_TRACKER_KEY");
    Json report{{"key", key ? key : ""}, {"user_id", Service<Device>().Info().userId}, {"event", event}};
    // Details come last and would replace a common field of the same name, so they must not use
    // "key", "user_id" or "event".
    report.update(details);
    HttpRequest request = HttpRequest::Post(url, ToText(report), "application/json");
    request.timeLimit = RealSeconds{30};
    co_await Service<HttpClient>().Send(std::move(request));
}

} // namespace

void AttributionTracker::Initialize() {
    // The exchange lets only the first call through, so the start is told once per object.
    // Readiness does not wait for the report to arrive.
    if (std::exchange(_isInitialized, true)) return;
    Spawn(Tell("start")).Release();
    SetReady();
}

void AttributionTracker::PurchaseMade(const TrackedPurchase& purchase) {
    // Also when the game is closed right after it.
    Service<Farewell>().Add(Tell("purchase", {{"price_amount_micros", purchase.priceMicros},
                                              {"price_currency_code", purchase.isoCurrencyCode},
                                              {"json", purchase.json},
                                              {"signature", purchase.signature}}));
}

} // namespace Purrfold
