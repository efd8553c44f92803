/*
 * Learns from a document on the server which version of the game is current, and gives a gift to
 * players who wished to update and did. CheckForUpdate asks on a day that has no recorded check;
 * the check and the wish are recorded through SetCurrentTimeAsLastCheck. Once the running version
 * is the current one, IsRewardAvailable says so and TakeReward hands out the goods. The record
 * lies in Preferences, while the mark of a taken gift is a counter of the player's own state.
 */
#include "device/update/AppVersionUpdateChecker.h"

#include "data/rewards/RewardCompiler.h"
#include "data/rewards/RewardLoader.h"
#include "engine/device/Device.h"
#include "engine/files/Preferences.h"
#include "engine/net/HttpClient.h"
#include "online/IOnlineService.h"
#include "online/ServerData.h"
#include "state/Clock.h"
#include "state/debts/Debts.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <regex>

namespace Purrfold {

namespace {

constexpr const char* versionKey = "AppVersion";
constexpr const char* gift = "camp_chest_2"; // a reward of the tables
constexpr std::int64_t secondsOfDay = 86400;

// "2" becomes "2.0.0" and "2.5" becomes "2.5.0", as PackVersion needs three numbers.
std::string Completed(std::string version) {
    while (std::ranges::count(version, '.') < 2)
        version += ".0";
    return version;
}

std::string GiftCounter(const std::string& version) {
    return "update_reward_" + version;
}

} // namespace

// Gives each number 16 bits, the first one highest, so that versions compare as plain integers:
// "1.2.3" is 1 << 32 | 2 << 16 | 3, or 4295098371, and 1.10.0 is above 1.9.9. The form is searched
// for, so text around the numbers is ignored; without a match, or with more than 64 characters,
// there is no value.
std::optional<std::uint64_t> PackVersion(const std::string& version) {
    static const std::regex form(R"((\d{1,9})\.(\d{1,9})\.(\d{1,9}))");
    constexpr std::size_t longest = 64;
    std::smatch numbers;
    if (version.size() > longest || !std::regex_search(version, numbers, form)) return {};
    std::uint64_t packed = 0;
    for (int place = 1; place <= 3; ++place) {
        // The form allows nine digits at most, which fit into an unsigned long.
        const std::uint64_t number = std::stoul(numbers[std::size_t(place)]);
        // A number above 65535 would spill into the bits of its neighbour.
        if (number > 0xFFFF) return {};
        packed = (packed << 16) | number;
    }
    return packed;
}

StuffList AppVersionUpdateChecker::Rewards() {
    const RewardData* reward = RewardLoader::Instance().Get(gift);
    return reward ? reward->Stuff : StuffList();
}

AppVersionUpdateChecker::AppVersionUpdateChecker()
    : _running(Completed(Service<Device>().Info().appVersion)) {
    Read();
}

// ---- What is remembered

void AppVersionUpdateChecker::Read() {
    const std::string text = Service<Preferences>().GetText(versionKey);
    const auto json = nlohmann::json::parse(text, nullptr, false);
    // An empty text means that nothing is stored yet and is no error. In both cases a record is
    // begun with the running version.
    if (!text.empty() && !json.is_object())
        LogError("-- AppVersionUpdateChecker failed to read data with error: " + text);
    if (!json.is_object()) {
        _record.AppVersionBeforeUpdate = _record.AppVersion = _running;
        return Save();
    }
    // Fields are read one by one: one that is missing, null or of a wrong type keeps the value it
    // had and does not cost the others.
    const auto read = [&](const char* name, auto& value) {
        const auto found = json.find(name);
        if (found == json.end() || found->is_null()) return;
        try {
            found->get_to(value);
        } catch (const nlohmann::json::exception& error) {
            LogError(std::string("-- AppVersionUpdateChecker failed to read data with error: ") +
                     error.what());
        }
    };
    read("ConfigLastModifiedTimestamp", _record.ConfigLastModifiedTimestamp);
    read("LastCheckTimestamp", _record.LastCheckTimestamp);
    read("AppVersionBeforeUpdate", _record.AppVersionBeforeUpdate);
    read("AppVersion", _record.AppVersion);
    read("UpdateWanted", _record.UpdateWanted);
}

void AppVersionUpdateChecker::Save() const {
    const nlohmann::ordered_json json{{"ConfigLastModifiedTimestamp", _record.ConfigLastModifiedTimestamp},
                                      {"LastCheckTimestamp", _record.LastCheckTimestamp},
                                      {"AppVersionBeforeUpdate", _record.AppVersionBeforeUpdate},
                                      {"AppVersion", _record.AppVersion},
                                      {"UpdateWanted", _record.UpdateWanted}};
    Service<Preferences>().Set(versionKey, json.dump());
}

// ---- The document

Task<bool> AppVersionUpdateChecker::Download() {
    const std::string& url = Service<ServerData>().VersionUrl;
    if (url.empty()) co_return false;
    HttpRequest request = HttpRequest::Get(url).With("Content-Type", "application/json");
    request.timeLimit = {20};
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    const auto json = nlohmann::json::parse(answer.text, nullptr, false);
    const auto date = ReadHttpDate(answer.Header("last-modified"));
    // The order matters: json is const, so its key may be looked up only after contains has found
    // it. A text that cannot be parsed is no object and ends the test before that.
    const bool hasForm = answer.outcome == HttpOutcome::Success && date && json.is_object() &&
                         json.contains("GooglePlayVersion") && json["GooglePlayVersion"].is_string();
    const std::string version = hasForm ? json["GooglePlayVersion"].get<std::string>() : "";
    // The version is empty unless the form is right, and an empty one has no packed value. So this
    // check covers a failed request, a missing date and a malformed version alike, before any
    // field is changed.
    if (!PackVersion(version)) {
        LogError("-- AppVersionUpdateChecker get config failed with error: " +
                 (answer.error.empty() ? "this is no version document" : answer.error));
        co_return false;
    }
    _actual = version;
    _readAt = Service<Clocks>().Wall().unixMilliseconds;
    _record.ConfigLastModifiedTimestamp = *date;
    Save();
    co_return true;
}

Task<bool> AppVersionUpdateChecker::Validate() {
    constexpr std::int64_t fresh = 1000; // milliseconds
    // The version is not part of the stored record, so the first call in a run downloads the
    // document even if its date is unchanged.
    if (_actual.empty()) co_return co_await Download();
    if (Service<Clocks>().Wall().unixMilliseconds - _readAt < fresh) co_return true;
    // Fetches the headers only; the document itself is read again just when its date differs from
    // the recorded one.
    HttpRequest request = HttpRequest::Head(Service<ServerData>().VersionUrl);
    request.timeLimit = {20};
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    if (answer.outcome != HttpOutcome::Success) {
        LogError("-- AppVersionUpdateChecker check config failed with error: " +
                 std::to_string(answer.status));
        co_return false;
    }
    const auto date = ReadHttpDate(answer.Header("last-modified"));
    if (!date) {
        LogError("-- AppVersionUpdateChecker get last modified failed with error: " +
                 answer.Header("last-modified"));
        co_return false;
    }
    if (*date == _record.ConfigLastModifiedTimestamp) co_return true;
    co_return co_await Download();
}

// ---- What the camp asks

Task<bool> AppVersionUpdateChecker::CheckForUpdate() {
    // Compares whole days, not a span of 24 hours: second 86399 is day 0 and second 86400 is day
    // 1. The time is not written here, so until SetCurrentTimeAsLastCheck is called the check can
    // be repeated on the same day.
    if (NowSeconds() / secondsOfDay == _record.LastCheckTimestamp / secondsOfDay) co_return false;
    if (Service<ServerData>().VersionUrl.empty()) co_return false;
    const bool isOnline = co_await Service<IOnlineService>().CheckInternetConnection();
    if (!isOnline) co_return false;
    const bool isKnown = co_await Validate();
    // False also stands for "could not find out", not only for "up to date".
    if (!isKnown) co_return false;
    const auto running = PackVersion(_running), actual = PackVersion(_actual);
    if (!running || !actual) {
        LogError("-- AppVersionUpdateChecker one of versions has wrong format: current version is " +
                 _running + "; actual version from config is " + _actual + ".");
        co_return false;
    }
    if (*running > *actual)
        LogWarning("-- AppVersionUpdateChecker current Application version is higher than the actual one. "
                   "Current is " +
                   _running + "; actual is " + _actual);
    co_return *running < *actual;
}

Task<bool> AppVersionUpdateChecker::IsRewardAvailable() {
    // The counter has the version in its name, so a taken gift bars this version only and a later
    // one can bring another.
    if (!_record.UpdateWanted || Player().Counters.GetCounterValue(GiftCounter(_running)) > 0)
        co_return false;
    if (_actual.empty()) {
        const bool isOnline = co_await Service<IOnlineService>().CheckInternetConnection();
        if (!isOnline) co_return false;
        const bool isKnown = co_await Download();
        if (!isKnown) co_return false;
    }
    // _actual only ever holds a version that PackVersion accepts, so a running version of a wrong
    // form equals nothing here and earns no gift.
    co_return PackVersion(_running) == PackVersion(_actual);
}

void AppVersionUpdateChecker::SetCurrentTimeAsLastCheck(bool updateWanted) {
    _record.LastCheckTimestamp = NowSeconds();
    // A wish once recorded outlasts later calls with false; EndWish clears it.
    _record.UpdateWanted = _record.UpdateWanted || updateWanted;
    Save();
}

// The player's own save knows of it, too: it has the goods and the mark, or neither.
void AppVersionUpdateChecker::TakeReward() {
    const RewardData* reward = RewardLoader::Instance().Get(gift);
    if (!_record.UpdateWanted || !reward || Player().Counters.GetCounterValue(GiftCounter(_running)) > 0)
        return;
    // The mark and the goods follow each other without a co_await between them. A second call
    // stops at the counter above, even while the save is still being written.
    Player().Counters.Increment(GiftCounter(_running));
    Service<ProgressSaver>().CountAsPlay();
    const StuffList goods = RewardCompiler::CompileRewardStuff(*reward);
    RewardOptions options;
    options.Color = BubbleColor::PINK;
    Owe(goods, RewardSource::COLLECT, options);
    std::string names, counts;
    // Both lists keep the same order, so that "wood;fish" goes with "5;2". Goods of other kinds
    // are owed as well but not listed.
    for (const StuffPointer& stuff : goods)
        if (const auto one = As<StuffNameCount>(stuff)) {
            const char* joint = names.empty() ? "" : ";";
            names += joint + one->Name;
            counts += joint + std::to_string(one->GetCount());
        }
    Service<IGameLogging>().UpdateRewardTaken(names, counts);
    _ending = Spawn(EndWish());
}

// Whoever is killed before his gift is on the disk gets it at the next start.
Task<> AppVersionUpdateChecker::EndWish() {
    // The save that holds the mark comes first. If it fails, the wish stays for another try; if
    // the game ends between the two writes, the wish is still there but the counter refuses a
    // second gift.
    const bool isSaved = co_await Service<ProgressSaver>().SaveToDisk("Update gift");
    if (!isSaved) co_return;
    _record.AppVersionBeforeUpdate = _record.AppVersion;
    _record.AppVersion = _running;
    _record.UpdateWanted = false;
    Save();
}

} // namespace Purrfold
