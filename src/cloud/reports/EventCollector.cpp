/*
 * Gathers events as JSON lines, keeps them across runs in a packed file and posts them to the
 * collector. Initialize brings back token, session and lines; a loss of focus stores the lines and
 * starts Send, which gets a token if there is none and takes lines out of the log only once they
 * are accepted. _isStored tells Store whether the log has changed since. The running counts of a
 * session live in the SessionCounts service and are copied into the session when it is read or
 * saved.
 */
#include "cloud/reports/EventCollector.h"

#include "cloud/reports/ReportJson.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/files/DataFolder.h"
#include "engine/files/Packing.h"
#include "engine/files/Preferences.h"
#include "engine/files/SafeFile.h"
#include "engine/scene/Stage.h"
#include "online/ServerData.h"
#include "state/player/PlayerJState.h"

namespace Purrfold {

namespace {

constexpr double tenMinutes = 600;
constexpr RealSeconds collectorPatience{30};

} // namespace

std::filesystem::path EventCollector::LogPath() {
    return Service<DataFolder>() / "pf_analytics.log";
}

bool EventCollector::IsUsed() const {
    return !Service<ServerData>().CollectorUrl.empty();
}

void EventCollector::Initialize() {
    if (IsReady()) return;
    // Without an address nothing is restored and no signal is connected, yet the service still
    // becomes ready.
    if (IsUsed()) {
        Restore();
        _life += Service<Stage>().focusChanged.Connect([this](bool hasFocus) {
            if (hasFocus) return;
            // Stored before sending, so the lines are already on their way to the file if the game
            // is ended while the request runs. The check after it keeps a second Send from
            // starting beside one that is still going.
            Store();
            if (!_sending.IsConnected()) _sending = Spawn(Send());
        });
        // Quitting starts no sending; what is left goes out in a later run, which begins by
        // restoring it.
        _life += Service<Stage>().quitting.Connect([this] {
            SaveSession();
            Store();
        });
        // Many close the game without ever having looked away from it.
        if (!_log.IsEmpty()) _sending = Spawn(Send());
    }
    SetReady();
}

// ---- What outlives the run

void EventCollector::Restore() {
    auto& preferences = Service<Preferences>();
    _token = preferences.GetText(ServerTokenKey);
    if (const std::string text = preferences.GetText(CurrentSessionKey); !text.empty()) {
        _session = GameSession::Read(text);
        // The counts go back to the service because CurrentSession copies them from there;
        // otherwise the old session would be reported with the counts of the new run.
        // _isSessionOfThisRun stays false, so a new session is still due. Text that cannot be read
        // is removed.
        if (_session)
            Service<SessionCounts>() = _session->counts;
        else
            preferences.Remove(CurrentSessionKey);
    }
    const SafeFile file(LogPath());
    if (!file.Exists()) return;
    const auto packed = file.Read();
    // A read that failed is passed on as it is, so the one check below covers both reading and
    // unpacking.
    const auto text = packed ? Gunzip(*packed, {LogBuilder::Most * 2}) : packed;
    if (text)
        _log.Restore(*text);
    else
        LogError("PFAnalytics log storage has wrong data format and will be replaced.");
}

void EventCollector::Store() {
    // Returns at once when no line has come or gone since the last call. With an empty log the
    // file is removed, so that the next run does not find old lines.
    if (std::exchange(_isStored, true)) return;
    if (!_log.IsEmpty()) {
        if (const auto written = SafeFile(LogPath()).Write(Gzip(_log.Text())); !written)
            LogWarning("[EventCollector] " + written.Reason());
    } else {
        std::error_code ignored;
        std::filesystem::remove(LogPath(), ignored);
    }
}

// ---- Sessions

bool EventCollector::IsSessionDue() const {
    // Exactly 600 seconds of inactivity do not yet make a session due; it takes more.
    return !_isSessionOfThisRun || Service<RunTimes>().TimeOfInactivity > tenMinutes;
}

const GameSession* EventCollector::CurrentSession() {
    if (!_session) return nullptr;
    // Brings the counts up to date first, so what the caller sees holds until the counts change
    // again. The pointer leads into _session, which StartNewSession replaces.
    _session->counts = Service<SessionCounts>();
    return &*_session;
}

const GameSession& EventCollector::StartNewSession() {
    _session = GameSession::New(Service<Clocks>().Wall().UnixSeconds());
    _isSessionOfThisRun = true;
    // Without this reset a session begun after a long rest would be due again at once. The counts,
    // too, must be cleared before SaveSession, which copies them from the service into the new
    // session.
    Service<RunTimes>().TimeOfInactivity = 0;
    Service<SessionCounts>() = {};
    SaveSession();
    return *_session;
}

void EventCollector::SaveSession() {
    if (!CurrentSession()) return;
    auto& preferences = Service<Preferences>();
    preferences.Set(CurrentSessionKey, _session->Write());
    preferences.Flush();
}

// ---- Lines

void EventCollector::LogEvent(const std::string& eventName, const std::string& data, std::int64_t time,
                              const PlayerJState& player) {
    if (_session) {
        const std::int64_t now = Service<Clocks>().Wall().UnixSeconds();
        // These are device seconds, unlike the event's own time. The maximum keeps the last event
        // from moving back when the clock does.
        _session->lastEventTime = std::max(_session->lastEventTime, now);
        // A device clock that was set back can fall before the start. With a start of 1000 and a
        // clock at 900, the start becomes 900.
        if (now < _session->startTime) {
            LogError("Wrong session start time detected.");
            _session->startTime = now;
        }
    }
    const DeviceInfo& device = Service<Device>().Info();
    std::string balance;
    // The parts are joined by colons with the power at the end: whole amounts of 5, 2 and 1 with a
    // power of 30 give "5:2:1:30".
    for (const MoneyName name : {MoneyName::COINS, MoneyName::STONES, MoneyName::GEMS})
        balance += std::to_string(player.Money->GetMoneyValue(name)) + ":";
    // The data is parsed so that it sits in the line as JSON and not as quoted text. It must be
    // valid, as parse throws otherwise and the line is not added.
    _log.AddLine(ToText({{"event_id", MakeGuid()},
                         {"timestamp", time},
                         {"version", device.appVersion},
                         {"device_id", device.id},
                         {"platform", "google play"},
                         {"os", device.system},
                         {"ab_cohort", ""},
                         {"country", device.language},
                         {"resource_balance", balance + std::to_string(player.Power())},
                         {"cat_power", player.CatPower()},
                         {"event_name", eventName},
                         {"data", Json::parse(data)}}));
    _isStored = false;
}

// ---- The way to the collector

Task<> EventCollector::Send() {
    const std::int64_t now = Service<Clocks>().Wall().UnixSeconds();
    // After a success at 100, a try at 110 is too soon and one at 111 is not. A clock that now
    // stands before the last success does not hold sending back.
    const bool isTooSoon = _lastSent && now >= *_lastSent && now - *_lastSent <= SendDataDelayTimeSeconds;
    if (_log.IsEmpty() || isTooSoon || !IGDPRService::IsAccepted() || !co_await CheckForToken()) co_return;
    // Mark and text are taken together, before the first post is awaited, so that lines logged in
    // the meantime are not removed with those that were sent.
    const std::size_t mark = _log.Mark();
    const std::string packed = Gzip(_log.Text());
    HttpResponse answer = co_await Post(packed);
    // The collector no longer takes the token: it is forgotten here and in the preferences, and a
    // new one is tried once. A second 403 ends below as an ordinary failure, with the lines still
    // in the log.
    if (answer.status == 403) {
        _token.clear();
        Service<Preferences>().Remove(ServerTokenKey);
        if (!co_await CheckForToken()) co_return;
        answer = co_await Post(packed);
    }
    if (answer.outcome != HttpOutcome::Success || answer.status != 200) {
        LogWarning("Can't send PFAnalytics data. Error: " +
                   (answer.status ? std::to_string(answer.status) : answer.error));
        co_return;
    }
    LogInfo("PFAnalyticsService data sent successfully.");
    // Set on success alone, so a failed attempt does not delay the next one.
    _lastSent = Service<Clocks>().Wall().UnixSeconds();
    _log.TakeUntil(mark);
    // The file still has the lines just sent. Marking the log as changed makes Store rewrite or
    // remove it; otherwise the next run would send them again.
    _isStored = false;
    Store();
}

Task<HttpResponse> EventCollector::Post(std::string packed) {
    HttpRequest request = HttpRequest::Post(Service<ServerData>().CollectorUrl + "report", std::move(packed),
                                            "application/json");
    request.timeLimit = collectorPatience;
    request.With("X-Auth-Token", _token).With("Content-Encoding", "gzip");
    co_return co_await Service<HttpClient>().Send(std::move(request));
}

Task<bool> EventCollector::CheckForToken() {
    if (!_token.empty()) co_return true;
    if (!CheckConnectionInternal()) co_return false;
    HttpRequest request = HttpRequest::Get(Service<ServerData>().CollectorUrl +
                                           "token?device_id=" + UrlEncode(Service<Device>().Info().id));
    request.timeLimit = collectorPatience;
    request.With("Content-Type", "text/plain");
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    // A 200 with an empty body is a failure, too, since an empty _token means that there is none.
    if (answer.outcome != HttpOutcome::Success || answer.status != 200 || answer.text.empty()) {
        LogWarning("Can't get PFAnalytics token. Error: " +
                   (answer.status ? std::to_string(answer.status) : answer.error));
        co_return false;
    }
    _token = answer.text;
    auto& preferences = Service<Preferences>();
    preferences.Set(ServerTokenKey, _token);
    // Flushed at once, so that later runs can use the token without asking for a new one.
    preferences.Flush();
    co_return true;
}

} // namespace Purrfold
