/*
 * Answers a game's requests in place of its servers, from logins and documents to the cloud's copy
 * and bug reports. Answer takes one request at a time under the lock, splits the address into path
 * and question, and lets a Visit find the handler by the first part of the path. The handlers work
 * directly on the shared State, which Keep then writes to the folder, if there is one. A login
 * gives a token, and the token gives a bearer for the backend, while the cloud wants the token
 * itself. Other methods make paths fail, let tokens expire, and tell what has come in.
 */
#include "cloud/standin/StandInServers.h"

#include "device/support/SupportDesk.h"
#include "engine/files/Digests.h"
#include "engine/files/Packing.h"
#include "engine/files/SafeFile.h"
#include "online/ServerData.h"

#include <nlohmann/json.hpp>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <chrono>

namespace Purrfold {

namespace {

using Json = nlohmann::ordered_json;

// Serves for ids, salts and keys alike. Without random numbers it throws a runtime_error, which
// Answer doesn't catch, so it goes on to the caller.
std::string RandomWord() {
    unsigned char bytes[24];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw std::runtime_error("[StandInServers] no random numbers");
    return Sha256({reinterpret_cast<const char*>(bytes), sizeof bytes}).substr(0, 40);
}

std::string HashPassword(const std::string& password, const std::string& salt) {
    unsigned char hash[32];
    // Changing the rounds or the digest would lock out the accounts in a kept state.json, because
    // Login compares the hashes.
    constexpr int rounds = 50'000;
    PKCS5_PBKDF2_HMAC(password.data(), int(password.size()),
                      reinterpret_cast<const unsigned char*>(salt.data()), int(salt.size()), rounds,
                      EVP_sha256(), sizeof hash, hash);
    return ToBase64({reinterpret_cast<const char*>(hash), sizeof hash});
}

std::string TimeText(std::time_t time, const char* form) {
    std::tm parts{};
    ::gmtime_r(&time, &parts);
    char text[40];
    // strftime gives the number of characters it wrote, which becomes the length. A text that
    // doesn't fit gives 0 and so an empty string; the longest form used here takes 29 characters.
    return {text, std::strftime(text, sizeof text, form, &parts)};
}
std::string Today() {
    return TimeText(std::chrono::system_clock::to_time_t(std::chrono::system_clock::now()),
                    "%Y-%m-%dT%H:%M:%SZ");
}

HttpAnswer Told(const Json& json) {
    // Bytes that aren't UTF-8 are replaced; by default dump would throw on them.
    return {.text = json.dump(-1, ' ', false, Json::error_handler_t::replace)};
}
HttpAnswer Refused(int status, std::string reason) {
    return {.status = status, .text = std::move(reason)};
}

// Finds the first pair with this name. In "data=a%20b&version=7" the first pair ends at 10, the
// search goes on at 11, and "version" gives "7". A name that isn't there and an empty value both
// give an empty text.
std::string Field(const std::string& form, const std::string& name) {
    for (std::size_t at = 0; at <= form.size();) {
        const std::size_t end = std::min(form.find('&', at), form.size());
        const std::string pair = form.substr(at, end - at);
        if (pair.starts_with(name + "=")) return UrlDecode(pair.substr(name.size() + 1));
        at = end + 1;
    }
    return {};
}

} // namespace

// Failures and requests last only as long as the object. What was received is written out too, but
// never read back.
struct StandInServers::State {
    // What outlives them, if they have a folder. Tokens and bearers lead to an account's number.
    Json accounts = Json::object(), tokens = Json::object(), bearers = Json::object();
    Json documents = Json::object(), progress = Json::object(), collectorTokens = Json::object();

    std::map<std::string, std::vector<std::string>> received;
    std::map<std::string, int> failures;
    std::vector<std::string> requests;

    // The constructor and Keep both go through this list, so a new part outlives a run only when
    // it is entered here. Under a changed name, what was kept before is no longer found.
    static constexpr std::pair<const char*, Json State::*> kept[] = {
        {"accounts", &State::accounts}, {"tokens", &State::tokens},
        {"bearers", &State::bearers},   {"documents", &State::documents},
        {"progress", &State::progress}, {"collector", &State::collectorTokens}};
};

// One request and the answer to it.
struct StandInServers::Visit {
    // Both references are borrowed: a Visit lives within one call of Answer, under its lock.
    State& state;
    const HttpRequest& request;
    std::filesystem::path folder;
    std::string path; // without the question
    std::string question;

    // Throws when the body isn't JSON, as at() does for an absent member. Answer turns both into a
    // 400, so the handlers don't check for them.
    Json Body() const { return Json::parse(request.body); }
    std::string Bearer() const {
        const std::string header = HttpResponse::FindHeader(request.headers, "Authorization");
        return header.starts_with("Bearer ") ? header.substr(7) : "";
    }
    // An unknown key gives an empty text. An id that starts with '-' belongs to an expired key;
    // handlers that care look for the mark or compare the whole id.
    static std::string Owner(const Json& keys, const std::string& key) {
        return keys.value(key, std::string());
    }

    HttpAnswer Login() {
        const Json body = Body();
        const std::string name = body.at("name"), password = body.at("password");
        if (name.empty() || password.empty()) return Refused(401, "name and password");
        // An unknown name opens an account with the password it came with, so the first login is
        // also the registration. The check below then passes by itself.
        if (!state.accounts.contains(name)) {
            const std::string salt = RandomWord();
            state.accounts[name] = {
                {"id", RandomWord().substr(0, 16)}, {"salt", salt}, {"hash", HashPassword(password, salt)}};
        }
        const Json& account = state.accounts[name];
        if (account.at("hash") != HashPassword(password, account.at("salt")))
            return Refused(401, "wrong password");
        return GiveToken(account.at("id"));
    }
    // Earlier tokens stay as they are, so several devices can be logged in to one account.
    HttpAnswer GiveToken(const std::string& id) {
        const std::string token = RandomWord();
        state.tokens[token] = id;
        return Told({{"id", id}, {"access_token", token}});
    }
    // An expired token renews itself, a foreign one doesn't.
    HttpAnswer Renew() {
        const std::string old = Bearer();
        std::string id = Owner(state.tokens, old);
        // Without the mark an expired token leads to its account again: "-ab12" becomes "ab12".
        // The old token is then erased and can't be renewed twice.
        if (id.starts_with('-')) id.erase(0, 1);
        if (id.empty()) return Refused(401, "log in");
        state.tokens.erase(old);
        return GiveToken(id);
    }
    HttpAnswer Accounts() {
        if (path == "/accounts/login") return Login();
        if (path == "/accounts/renew") return Renew();
        if (path == "/accounts/events") return Note("events", request.body);
        if (path != "/accounts/logout") return Refused(404, "");
        state.tokens.erase(Bearer());
        return {};
    }

    // An expired token is turned down here, unlike in Renew, so a game has to renew it before it
    // gets a bearer.
    HttpAnswer GiveBearer(const std::string& id) {
        if (id.empty() || id.starts_with('-')) return Refused(401, "log in");
        const std::string bearer = RandomWord();
        state.bearers[bearer] = id;
        return Told({{"Token", bearer}});
    }
    HttpAnswer Backend() {
        // The ping needs no login, and its text is this machine's clock in milliseconds.
        if (path == "/connect/ping") {
            using namespace std::chrono;
            return {.text = std::to_string(
                        duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count())};
        }
        if (path == "/connect/login/fb") return GiveBearer(Owner(state.tokens, Body().at("token")));
        // What follows needs a bearer that hasn't expired.
        const std::string id = Owner(state.bearers, Bearer());
        if (id.empty() || id.starts_with('-')) return Refused(401, "log in");
        if (path == "/connect/login/refresh") {
            state.bearers.erase(Bearer());
            return GiveBearer(id);
        }
        const auto isBelow = [this](std::string_view place) { return path.starts_with(place); };
        // The key leaves out whether it is read or written: account "ab12" writing to
        // /connect/data/write/board and reading from /connect/data/read/board meets the same
        // "ab12/board".
        const std::string document = id + path.substr(path.rfind('/'));
        if (isBelow("/connect/data/write/")) {
            // The body is a form here, not JSON. The version is kept and given back in a header,
            // but not compared with the one before.
            state.documents[document] = {{"data", Field(request.body, "data")},
                                         {"version", Field(request.body, "version")}};
            return {};
        }
        if (!isBelow("/connect/data/read/") || !state.documents.contains(document)) return Refused(404, "");
        const Json& kept = state.documents[document];
        return {.text = kept.at("data"), .headers = {{"Version", kept.at("version")}}};
    }

    // One copy for each account, whatever device it came from; only who knows the newest may replace it.
    HttpAnswer Cloud() {
        const Json body = Body();
        const Json& user = body.at("user");
        const std::string id = user.at("id");
        // The token has to lead to the very id that the body names. An expired one leads to the id
        // with '-' before it, so it gets the 401 after which CloudStore renews.
        if (id.empty() || Owner(state.tokens, user.at("params").at("access_token")) != id)
            return Refused(401, "log in");
        // Only the last part counts, so both application names that CloudStore uses lead to the
        // same copies.
        const std::string what = path.substr(path.rfind('/') + 1);
        const bool isThere = state.progress.contains(id);
        // Succeeds without a copy, too. Afterwards the account is back at revision 0, and the next
        // replacement has to name 0.
        if (what == "truncate") return state.progress.erase(id), Told({{"data", Json::array()}});
        // ReadCopies takes this 404 for an account without a copy.
        if (what == "request")
            return isThere ? Told({{"data", Json::array({state.progress[id]})}}) : Refused(404, "no save");
        if (what != "replace") return Refused(404, "");
        const Json& data = body.at("data");
        const int newest = isThere ? state.progress[id].at("revision").get<int>() : 0;
        // With 4 kept here, a device that sends 4 gets 5 back, and one that still knows 3 gets the
        // 409, which CloudStore tells as Refused.
        if (data.at("revision") != newest) return Refused(409, "there is another revision");
        Json copy = data;
        copy["revision"] = newest + 1;
        // Taken before the date and the device are added to the copy, so the answer's data has the
        // shape of what was sent, with the new revision. The token is blanked in it.
        Json answer = body;
        answer["data"] = copy;
        answer["user"]["params"]["access_token"] = "";
        copy["created_at"] = Today();
        copy["device"] = body.at("device");
        state.progress[id] = copy;
        return Told(answer);
    }

    HttpAnswer Collector() {
        if (path == "/collector/token") {
            const std::string device = Field(question, "device_id");
            if (device.empty()) return Refused(400, "which device");
            const std::string token = RandomWord();
            state.collectorTokens[token] = device;
            return {.text = token};
        }
        if (path != "/collector/report") return Refused(404, "");
        const std::string token = HttpResponse::FindHeader(request.headers, "X-Auth-Token");
        if (Owner(state.collectorTokens, token).empty()) return Refused(403, "get a token");
        const auto lines = Gunzip(request.body, {std::size_t(64) << 20});
        if (!lines) return Refused(400, lines.Reason());
        // Lines are parted by "\r\n". In a text of two lines of 7 characters, the first ends at 7
        // and the second starts at 9. A break at the very end adds no empty line, as the loop
        // stops there.
        for (std::size_t at = 0; at < lines->size();) {
            const std::size_t end = std::min(lines->find("\r\n", at), lines->size());
            const std::string line = lines->substr(at, end - at);
            if (!Json::accept(line)) return Refused(400, "no JSON");
            Note("collector", line);
            at = end + 2;
        }
        return {};
    }

    // Whoever tries a new version out writes it there.
    static HttpAnswer Version(const std::filesystem::path& document) {
        const auto text = SafeFile(document).Read();
        std::error_code missing;
        const auto written = std::filesystem::last_write_time(document, missing);
        if (!text || missing) return Refused(404, "");
        // The file's time is counted on a clock of its own and has to be brought to the system's
        // before it can become a time_t.
        const auto time = std::chrono::system_clock::to_time_t(std::chrono::file_clock::to_sys(written));
        return {.text = *text, .headers = {{"Last-Modified", TimeText(time, "%a, %d %b %Y %H:%M:%S GMT")}}};
    }

    // Each name has its own list, which Keep writes to a file called after it.
    HttpAnswer Note(const std::string& what, std::string line) {
        state.received[what].push_back(std::move(line));
        return {};
    }

    // Takes what players write, from whoever says who he is.
    HttpAnswer Support() {
        const auto header = [this](const char* name) {
            return HttpResponse::FindHeader(request.headers, name);
        };
        const bool isPlayer = !Owner(state.tokens, UrlDecode(header("Token"))).empty();
        if (!isPlayer && (header("Login").empty() || header("Password").empty()))
            return Refused(401, "who are you");
        const auto report = ReadBugReport(request);
        if (!report) return Refused(400, report.Reason());
        // Comes before the note, so a report that couldn't be kept is refused and not counted as
        // received.
        if (!folder.empty())
            if (const auto kept = KeepBugReport(*report, folder / "reports"); !kept)
                return Refused(507, kept.Reason());
        // Only the sizes of the picture and the save are noted, not their bytes.
        return Note("reports", Json{{"e-mail", report->email},
                                    {"message", report->message},
                                    {"topic", report->topic},
                                    {"picture", report->snapshot.size()},
                                    {"save", report->archive.size()}}
                                   .dump(-1, ' ', false, Json::error_handler_t::replace));
    }

    HttpAnswer Answer() {
        // The search starts behind the first slash: "/connect/data/read/board" gives "/connect".
        // Without a second slash the whole path is the server.
        const std::string server = path.substr(0, path.find('/', 1));
        if (path == "/version.json") return Version(folder / "version.json");
        if (server == "/accounts") return Accounts();
        if (server == "/connect") return Backend();
        if (server == "/apps") return Cloud();
        if (server == "/collector") return Collector();
        if (server == "/report") return Support();
        if (server == "/analytics" || server == "/tracker") return Note(server.substr(1), request.body);
        return Refused(404, "");
    }
};

StandInServers::StandInServers()
    : _state(std::make_unique<State>()) {}
StandInServers::~StandInServers() = default;

StandInServers::StandInServers(std::filesystem::path folder)
    : StandInServers() {
    _folder = std::move(folder);
    const auto text = SafeFile(_folder / "state.json").Read();
    if (!text) return;
    // Without a file the state stays empty, as the other constructor made it; a file that isn't
    // JSON makes this throw. Parts that it doesn't name stay empty objects.
    const Json kept = Json::parse(*text);
    for (const auto& [name, part] : State::kept)
        if (kept.contains(name)) (*_state).*part = kept.at(name);
}

// Expects the lock to be held, and writes the whole state again each time.
void StandInServers::Keep() {
    if (_folder.empty()) return;
    Json kept;
    for (const auto& [name, part] : State::kept)
        kept[name] = (*_state).*part;
    (void)SafeFile(_folder / "state.json").Write(kept.dump());
    // The lists start empty in each run and are written whole, so a file holds the lines of the
    // run that wrote it last.
    for (const auto& [name, lines] : _state->received) {
        std::string text;
        for (const std::string& line : lines)
            text += line + "\n";
        (void)SafeFile(_folder / (name + ".jsonl")).Write(text);
    }
}

HttpAnswer StandInServers::Answer(const HttpRequest& request) {
    const std::scoped_lock lock(_lock);
    Visit visit{*_state, request, _folder, request.url, {}};
    if (const auto scheme = visit.path.find("://"); scheme != std::string::npos)
        visit.path.erase(0, std::min(visit.path.find('/', scheme + 3), visit.path.size()));
    if (const auto at = visit.path.find('?'); at != std::string::npos) {
        visit.question = visit.path.substr(at + 1);
        visit.path.resize(at);
    }
    // Stands before the failures, so that CountRequests counts the failed ones as well.
    _state->requests.push_back(visit.path);
    // The first entry in alphabetical order that the path starts with decides, so "/apps" goes
    // before a longer path below it. No handler runs, and the state stays as it is.
    for (const auto& [path, status] : _state->failures)
        if (visit.path.starts_with(path)) return {.status = status};
    try {
        HttpAnswer answer = visit.Answer();
        if (visit.path != "/connect/ping") Keep();
        return answer;
    } catch (const Json::exception&) {
        return Refused(400, "this request makes no sense");
    }
}

Connection StandInServers::ServeInside(const std::string& host) {
    Service<ServerData>().UseHost(host);
    // The handler holds this object, which therefore has to live as long as the connection serves.
    return Service<HttpClient>().Serve(host, [this](const HttpRequest& request) { return Answer(request); });
}

// Holds for each path that starts like this, until Mend; a second call for the same path replaces
// the status.
void StandInServers::Fail(const std::string& path, int status) {
    const std::scoped_lock lock(_lock);
    _state->failures[path] = status;
}
void StandInServers::Mend() {
    const std::scoped_lock lock(_lock);
    _state->failures.clear();
}

// Marks the keys instead of erasing them, so that Renew still finds the account. The mark is set
// once only: Renew takes off a single '-', and "--ab12" would lead to no account.
void StandInServers::ExpireTokens() {
    const std::scoped_lock lock(_lock);
    for (Json* keys : {&_state->tokens, &_state->bearers})
        for (auto& id : *keys)
            if (!id.get_ref<const std::string&>().starts_with('-')) id = "-" + id.get<std::string>();
    // These can't be renewed: the next report gets a 403, and the device has to fetch a new token.
    _state->collectorTokens.clear();
}

std::vector<std::string> StandInServers::Received(const std::string& what) const {
    const std::scoped_lock lock(_lock);
    const auto found = _state->received.find(what);
    // A copy made under the lock, so the caller can go through it while more comes in.
    return found == _state->received.end() ? std::vector<std::string>() : found->second;
}

// Counts by the beginning of the path: "/connect" includes "/connect/ping".
int StandInServers::CountRequests(const std::string& path) const {
    const std::scoped_lock lock(_lock);
    return int(std::ranges::count_if(_state->requests,
                                     [&](const std::string& one) { return one.starts_with(path); }));
}

} // namespace Purrfold
