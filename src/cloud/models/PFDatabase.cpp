/*
 * Reads and writes documents at the backend with a bearer token that it gets and renews itself.
 * Read and Write go through Ask, which connects first if needed, signs the request and, on a 401,
 * connects anew and sends once more. Connect refreshes the token if there is one, then logs in
 * with the social token, then renews that and logs in again. The last status seen on the way in
 * decides whether a failure after a 401 merely disconnects or locks for the rest of the run.
 */
#include "cloud/models/PFDatabase.h"

#include "cloud/reports/ReportJson.h"
#include "online/ServerData.h"
#include "state/outside/Account.h"

#include <charconv>

namespace Purrfold {

namespace {

std::string Address(const std::string& path) {
    return Service<ServerData>().Url + path;
}

// The answer's member, however its name is written.
std::string TokenOf(const std::string& text) {
    // With exceptions switched off, text that is not JSON gives a discarded value. That is no
    // object, so the result is empty and Take counts it as a failure.
    const Json json = Json::parse(text, nullptr, false);
    if (json.is_object())
        for (const auto& [name, value] : json.items())
            if (value.is_string() && (name == "Token" || name == "token" || name == "TOKEN")) return value;
    return {};
}

} // namespace

void PFDatabase::SetConnected(bool isConnected) {
    // Listeners hear of changes only; setting the same state again is silent.
    if (std::exchange(_isConnected, isConnected) != isConnected) isConnectedChanged(isConnected);
}

void PFDatabase::Disconnect() {
    _token.clear();
    SetConnected(false);
}

void PFDatabase::Lock() {
    // Listeners are told while the token is still there; Disconnect clears it right after. Nothing
    // sets _isLocked back, so from here on Connect refuses at its first check.
    tokenDiscredited();
    Disconnect();
    _isLocked = true;
    LogError("Cloud save is locked until the game is restarted.");
}

// ---- The way in

Task<bool> PFDatabase::Connect() {
    _lastStatus = 0;
    if (_isLocked || !Service<ISocialLogin>().IsLoggedIn() || !CheckConnectionInternal()) co_return false;
    // Refresh empties the token when it fails, so the next attempt skips this step and goes
    // straight to LogIn.
    if (!_token.empty() && co_await Refresh()) co_return true;
    if (co_await LogIn()) co_return true;
    // The login itself may have grown old.
    auto& login = Service<ISocialLogin>();
    const bool isRenewed = co_await login.Renew();
    if (isRenewed) co_return co_await LogIn();
    // Say LogIn got a 401 and Renew failed. If the player is still logged in, the 401 becomes 0
    // here and Ask only disconnects; if he is not, the 401 stays and Ask locks.
    if (login.IsLoggedIn()) _lastStatus = 0; // nobody answered: it may still be good
    co_return false;
}

Task<bool> PFDatabase::Refresh() {
    HttpRequest request = HttpRequest::Get(Address("/login/refresh"));
    request.With("Authorization", "Bearer " + _token).With("Content-Type", "text/plain");
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    const bool isDone = Take(answer, "Failed to refresh token with error code: ");
    if (!isDone) _token.clear();
    co_return isDone;
}

Task<bool> PFDatabase::LogIn() {
    const auto social = Service<ISocialLogin>().Token();
    if (!social) co_return false;
    HttpRequest request =
        HttpRequest::Post(Address("/login/fb"),
                          ToText({{"token", social->text}, {"createIfNotExists", true}}), "application/json");
    request.With("Accept", "application/json");
    const HttpResponse answer = co_await Service<HttpClient>().Send(std::move(request));
    co_return Take(answer, "Failed to connect to DB with error code: ");
}

bool PFDatabase::Take(const HttpResponse& answer, std::string_view failure) {
    _lastStatus = answer.status;
    if (answer.status != 200) {
        LogError(std::string(failure) + std::to_string(answer.status));
        return false;
    }
    _token = TokenOf(answer.text);
    // A 200 without a token in it is a failure, too. The status stays 200, which Ask does not take
    // for a refusal.
    SetConnected(!_token.empty());
    return _isConnected;
}

// ---- Documents

// Status 0 when there is no way there.
Task<HttpResponse> PFDatabase::Ask(HttpRequest request, std::string failure) {
    if (!_isConnected && !co_await Connect()) co_return HttpResponse{};
    if (!CheckConnectionInternal()) {
        SetConnected(false);
        co_return HttpResponse{};
    }
    const auto send = [&] {
        // Signing a copy leaves the original unsigned, so the second send can sign it afresh with
        // the token that Connect has just brought.
        HttpRequest signedRequest = request;
        signedRequest.With("Authorization", "Bearer " + _token);
        return Service<HttpClient>().Send(std::move(signedRequest));
    };
    HttpResponse answer = co_await send();
    if (answer.status == 401) {
        // A server that is silent, or in trouble, has refused nothing: that is no reason to lock.
        if (!co_await Connect()) {
            LogError(failure + "401");
            const bool isRefused = _lastStatus >= 400 && _lastStatus < 500;
            isRefused ? Lock() : Disconnect();
            co_return HttpResponse{};
        }
        answer = co_await send();
    }
    // A 404 to a GET means that there is no such document, and the connection stays up. Other
    // failures, a second 401 included, drop the connection but keep the token, so the next request
    // begins with Connect and its refresh.
    if (answer.status != 200 && !(answer.status == 404 && request.method == "GET")) {
        LogError(failure + std::to_string(answer.status));
        SetConnected(false);
    }
    co_return answer;
}

Task<StoredText> PFDatabase::Read(std::string collectionId) {
    HttpRequest request = HttpRequest::Get(Address("/data/read/" + UrlEncode(collectionId)));
    request.With("Content-Type", "text/plain");
    const HttpResponse answer = co_await Ask(std::move(request), "Failed to get data from collection " +
                                                                     collectionId + " with error code: ");
    StoredText stored;
    if (answer.status != 200) co_return stored;
    stored.text = answer.text;
    const std::string version = answer.Header("Version");
    // from_chars leaves the version at 0 when the header is empty or does not begin with a number:
    // "12" gives 12, "x12" gives 0. A StoredText with version 0 counts as nothing stored, whatever
    // its text.
    std::from_chars(version.data(), version.data() + version.size(), stored.version);
    co_return stored;
}

Task<bool> PFDatabase::Write(std::string data, std::string collectionId, std::int64_t version) {
    const HttpRequest request =
        HttpRequest::PostForm(Address("/data/write/" + UrlEncode(collectionId)),
                              {{"version", std::to_string(version)}, {"data", std::move(data)}});
    const HttpResponse answer =
        co_await Ask(request, "Failed to set data to collection " + collectionId + " with error code: ");
    co_return answer.status == 200;
}

} // namespace Purrfold
