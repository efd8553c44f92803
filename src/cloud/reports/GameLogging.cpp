/*
 * Takes game events and passes them to the collector and to analytics, each in the form that the
 * table of reports gives. Nothing goes on without consent. Lines for the collector wait in
 * _earmarked until there is a player whose state they can carry. If a session is due by then, the
 * end of the old one and the start of the new one are logged ahead of them. SessionStart does this
 * through OnAnyEvent, so the flow enters itself once, guarded by _isStartingSession.
 */
#include "cloud/reports/GameLogging.h"

#include "cloud/reports/EventCollector.h"
#include "cloud/reports/ProductAnalytics.h"
#include "cloud/reports/ReportJson.h"
#include "data/catalogue/ReportsLoader.h"
#include "device/consent/GDPRService.h"
#include "engine/net/HttpClient.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

enum class Missing { LeftOut, None };

// Picks the values a form asks for and renames them. A part that takes many copies each matching
// value under its own name. If a part sent as "lvl" has no value, None writes "lvl": null and
// LeftOut writes nothing.
Json Choose(const std::vector<ReportForm::Part>& parts, const LogValues& values, Missing missing) {
    Json chosen = Json::object();
    for (const ReportForm::Part& part : parts) {
        const auto found = values.find(part.value);
        if (part.TakesMany()) {
            for (const auto& [name, value] : values)
                if (part.Takes(name)) chosen[name] = ToJson(value);
        } else if (found != values.end()) {
            chosen[part.sentAs] = ToJson(found->second);
        } else if (missing == Missing::None) {
            chosen[part.sentAs] = nullptr;
        }
    }
    return chosen;
}

const char* ReachName() {
    switch (Service<HttpClient>().Reach()) {
    case NetworkReach::CarrierData:
        return "carrier data";
    case NetworkReach::LocalNetwork:
        return "local network";
    default:
        return "none";
    }
}

} // namespace

GameLogging::GameLogging(EventCollector& collector, ProductAnalytics& analytics)
    : _collector(collector)
    , _analytics(analytics) {}

void GameLogging::OnAnyEvent(std::string_view eventName, const LogValues& values) {
    // Events before consent are dropped here and not earmarked, so they are not sent later either.
    if (!IGDPRService::IsAccepted()) return;
    Guard("GameLogging", [&] { Tell(eventName, values); });
}

void GameLogging::Tell(std::string_view eventName, const LogValues& values) {
    const ReportForm* form = ReportsLoader::Instance().Find(eventName);
    if (!form) {
        LogWarning("[GameLogging] the table of reports lacks \"" + std::string(eventName) + "\"");
        // An event the table does not know still reaches analytics with all its values, but not
        // the collector.
        return _analytics.LogEvent(eventName, ToJson(values));
    }
    if (!form->collectorEvent.empty() && _collector.IsUsed())
        TellCollector(form->collectorEvent, ToText(Choose(form->members, values, Missing::None)));
    if (!form->properties || !_analytics.IsUsed()) return;
    Json properties = Choose(*form->properties, values, Missing::LeftOut);
    // The name is compared letter by letter, so it has to stay spelled as the event is raised.
    if (eventName == "[error]unhanledExceptions") properties["internet_reachability"] = ReachName();
    _analytics.LogEvent(eventName, properties);
}

// Each line tells what the player has, so it waits until he is there.
void GameLogging::TellCollector(std::string event, std::string record) {
    constexpr std::size_t mostEarmarked = 200;
    // The time is taken now, so a line that waits for the player keeps the moment of its event.
    _earmarked.push_back({std::move(event), std::move(record), Now().unixMilliseconds});
    // With 200 lines waiting, the next one pushes out the oldest.
    if (_earmarked.size() > mostEarmarked) _earmarked.pop_front();
    const PlayerJState* player = PlayerPersistence::Instance().Find();
    if (!player) return;
    // While a session is being started it is still due, so without the flag the "session_end" line
    // would call SessionStart again, without end.
    if (!_isStartingSession && _collector.IsSessionDue()) SessionStart(); // its own lines come in here, too
    const auto earmarked = std::exchange(_earmarked, {});
    for (const auto& [name, data, time] : earmarked)
        _collector.LogEvent(name, data, time, *player);
}

// ---- Sessions

void GameLogging::SessionStart() {
    if (!IGDPRService::IsAccepted() || !PlayerPersistence::Instance().Find()) return;
    if (_collector.IsUsed()) {
        if (!_collector.IsSessionDue()) return; // an earlier report has begun it
        // They come before what has been waiting for them.
        const auto earmarked = std::exchange(_earmarked, {});
        _isStartingSession = true;
        // The old session must be reported first, because StartNewSession overwrites it and clears
        // the counts.
        if (const GameSession* session = _collector.CurrentSession())
            OnAnyEvent("session_end", session->Report());
        // StartNewSession runs while the arguments are made, so this line is already logged within
        // the new session, and IsSessionDue is false from then on.
        OnAnyEvent("session_start", {{"session_guid", _collector.StartNewSession().guid}});
        _isStartingSession = false;
        // With an event A waiting, the collector gets "session_end", "session_start" and then A.
        // Called from TellCollector, A goes out right after the return; otherwise it waits for the
        // next report.
        _earmarked.insert(_earmarked.end(), earmarked.begin(), earmarked.end());
    }
    IGameLogging::SessionStart();
}

// ---- The player himself

void GameLogging::SetUserProperties(const LogValues& values) {
    if (!IGDPRService::IsAccepted() || !_analytics.IsUsed()) return;
    Json properties{{"timestamp", NowSeconds()}};
    // A value that is itself named "timestamp" replaces the one set above.
    properties.update(ToJson(values));
    _analytics.SetUserProperties(properties);
}

void GameLogging::LogRevenue(std::string_view productId, double dollars, const LogValues& values) {
    // Revenue goes to analytics alone; no line is made for the collector here.
    if (IGDPRService::IsAccepted() && _analytics.IsUsed())
        _analytics.LogRevenue(productId, 1, dollars, ToJson(values));
}

} // namespace Purrfold
