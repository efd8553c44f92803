#include "cloud/reports/ProductAnalytics.h"

#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/Stage.h"
#include "online/ServerData.h"
#include "state/Clock.h"

#include <cstdlib>

namespace Purrfold {

namespace {

constexpr RealSeconds bundleEvery{30};
constexpr std::size_t mostWaiting = 1000;
#ifdef NDEBUG
constexpr bool isTester = false;
#else
constexpr bool isTester = true;
#endif

std::string ProjectKey() {
    const char* key = std::getenv("PURRFOLD_ANALYTICS_KEY");
    return key ? key : "";
}

Json WithBuild(Json properties) {
    properties["is_tester"] = isTester;
    return properties;
}

} // namespace

bool ProductAnalytics::IsUsed() const {
    return !Service<ServerData>().ProductAnalyticsUrl.empty();
}

void ProductAnalytics::Initialize() {
    if (IsReady()) return;
    SetReady();
    if (!IsUsed()) return;
    _life += Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
        if (!hasFocus && !_sending.IsConnected()) _sending = Spawn(Send());
    });
    SetUserProperties({{"game_user_id", Service<Device>().Info().userId}});
}

void ProductAnalytics::LogEvent(std::string_view name, Json properties) {
    Add({{"event", name}, {"properties", WithBuild(std::move(properties))}});
}
void ProductAnalytics::SetUserProperties(Json properties) {
    Add({{"user_properties", std::move(properties)}});
}
void ProductAnalytics::LogRevenue(std::string_view productId, int quantity, double price, Json properties) {
    Add({{"revenue", {{"product_id", productId}, {"quantity", quantity}, {"price", price}}},
         {"properties", WithBuild(std::move(properties))}});
}

void ProductAnalytics::Add(Json record) {
    if (!IsUsed() || !IGDPRService::IsAccepted()) return;
    record["time"] = Now().unixMilliseconds;
    if (_waiting.size() >= mostWaiting) _waiting.erase(0);
    _waiting.push_back(std::move(record));
    SendSoon();
}

void ProductAnalytics::SendSoon() {
    if (!IsReady() || _timer.IsConnected()) return;
    _timer = Service<Scheduler>().After(bundleEvery, [this] {
        if (!_sending.IsConnected()) _sending = Spawn(Send());
    });
}

Task<> ProductAnalytics::Send() {
    if (_waiting.empty()) co_return;
    Json bundle = std::exchange(_waiting, Json::array());
    HttpRequest request = HttpRequest::Post(
        Service<ServerData>().ProductAnalyticsUrl,
        ToText({{"key", ProjectKey()}, {"user_id", Service<Device>().Info().userId}, {"events", bundle}}),
        "application/json");
    request.timeLimit = bundleEvery;
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    if (answer.outcome == HttpOutcome::Success) co_return;
    LogWarning("[ProductAnalytics] nobody took the events: " + answer.error);
    for (Json& record : _waiting)
        bundle.push_back(std::move(record));
    _waiting = std::move(bundle);
    while (_waiting.size() > mostWaiting)
        _waiting.erase(0);
}

} // namespace Purrfold
