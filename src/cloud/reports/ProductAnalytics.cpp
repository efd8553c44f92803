/*
 * Gathers analytics records and posts them as JSON bundles. Add stamps a record, puts it in
 * _waiting and starts a timer; Send moves the whole queue to _onItsWay while the request runs, and
 * puts it back if that fails. Keep writes both arrays to disk, and Restore reads them at the next
 * start. Records are taken only with an address and the player's consent.
 */
#include "cloud/reports/ProductAnalytics.h"

#include "cloud/reports/GameSession.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "engine/net/HttpClient.h"
#include "engine/scene/Stage.h"
#include "engine/time/Farewell.h"
#include "online/ServerData.h"
#include "state/Clock.h"

#include <cstdlib>

namespace Purrfold {

namespace {

// Serves both as the delay before a bundle and as the time limit of its request.
constexpr RealSeconds bundleEvery{30};
constexpr std::size_t mostWaiting = 1000;
#ifdef NDEBUG
constexpr bool isTester = false;
#else
constexpr bool isTester = true;
#endif

SafeFile LeftOver() {
    return SafeFile(Service<DataFolder>() / "analytics.json");
}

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
    // SendSoon starts no timer before this, so records added earlier only gather in _waiting.
    SetReady();
    if (!IsUsed()) return;
    _life += Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
        // Losing focus sends at once, without waiting for the timer, unless a bundle is already
        // under way.
        if (!hasFocus && !_sending.IsConnected()) _sending = Spawn(Send());
    });
    _life += Service<Stage>().quitting.Connect([this] {
        // Written before the last attempt, so the records are on disk even if the game ends during
        // it.
        Keep();
        Service<Farewell>().Add(SendLast());
    });
    Restore();
    SetUserProperties({{"game_user_id", Service<Device>().Info().userId}});
}

// ---- What outlives the run

void ProductAnalytics::Restore() {
    const auto text = LeftOver().Read();
    // Parsing without exceptions gives a discarded value for broken text, which fails the array
    // check below.
    Json records = text ? Json::parse(*text, nullptr, false) : Json();
    if (!records.is_array() || !IGDPRService::IsAccepted()) return;
    for (Json& record : records)
        _waiting.push_back(std::move(record));
    SendSoon();
}

void ProductAnalytics::Keep() const {
    // A bundle without an answer is kept as well: should it have arrived after all, its ids keep
    // it from counting twice.
    Json records = _onItsWay;
    records.insert(records.end(), _waiting.begin(), _waiting.end());
    std::error_code ignored;
    // With nothing left the old file must go, or the next start would send its records again.
    if (records.empty())
        std::filesystem::remove(Service<DataFolder>() / "analytics.json", ignored);
    else if (const auto written = LeftOver().Write(ToText(records)); !written)
        LogWarning("[ProductAnalytics] " + written.Reason());
}

Task<> ProductAnalytics::SendLast() {
    // Send overwrites _onItsWay, so a second one beside the first would lose track of the first
    // bundle.
    while (_sending.IsConnected())
        co_await NextFrame();
    co_await Send();
    Keep();
}

// ---- Records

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
    // The time is that of the event, not of the sending, which may come a run later.
    record["time"] = Now().unixMilliseconds;
    record["id"] = MakeGuid(); // one that comes twice counts once
    if (_waiting.size() >= mostWaiting) _waiting.erase(0);
    _waiting.push_back(std::move(record));
    SendSoon();
}

void ProductAnalytics::SendSoon() {
    // One timer serves all records that come in before it fires.
    if (!IsReady() || _timer.IsConnected()) return;
    _timer = Service<Scheduler>().After(bundleEvery, [this] {
        if (!_sending.IsConnected()) _sending = Spawn(Send());
    });
}

Task<> ProductAnalytics::Send() {
    if (_waiting.empty()) co_return;
    // Records added during the request land in the emptied _waiting and are not mixed with the
    // bundle.
    _onItsWay = std::exchange(_waiting, Json::array());
    HttpRequest request = HttpRequest::Post(
        Service<ServerData>().ProductAnalyticsUrl,
        ToText({{"key", ProjectKey()}, {"user_id", Service<Device>().Info().userId}, {"events", _onItsWay}}),
        "application/json");
    request.timeLimit = bundleEvery;
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    Json bundle = std::exchange(_onItsWay, Json::array());
    if (answer.outcome == HttpOutcome::Success) {
        // Both arrays are empty now, so this removes the file.
        if (_waiting.empty()) Keep();
        co_return;
    }
    LogWarning("[ProductAnalytics] nobody took the events: " + answer.error);
    // The failed records go first to keep the order, and the oldest fall off: 990 returned and 20
    // new ones make 1010, so ten go. The next record, loss of focus or quitting tries again.
    for (Json& record : _waiting)
        bundle.push_back(std::move(record));
    _waiting = std::move(bundle);
    while (_waiting.size() > mostWaiting)
        _waiting.erase(0);
}

} // namespace Purrfold
