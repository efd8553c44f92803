/*
 * Logs the player in at an account server over HTTP and keeps the token it gets, in memory and in
 * the preferences, so that a later run starts logged in. Answers to a login or a renewal go
 * through `Take`, which checks them and hands a good token to `Keep`. `Send` adds the current
 * token to what it posts.
 */
#include "cloud/login/AccountNetwork.h"

#include "engine/files/JsonValue.h"
#include "engine/files/Preferences.h"
#include "online/ServerData.h"

#include <nlohmann/json.hpp>

namespace Purrfold {

namespace {

constexpr const char* userKey = "account_user";
constexpr const char* tokenKey = "account_token";
constexpr RealSeconds patience{10};

// The word ends up behind "sign_in_" as a translation key in the sign-in window, so a new one
// needs a text there. A 200 whose body is of no use also counts as "server_error".
std::string WhyNot(const HttpResponse& answer) {
    if (answer.outcome == HttpOutcome::ConnectionError) return "no_connection";
    return answer.status == 401 ? "wrong_password" : "server_error";
}

} // namespace

AccountNetwork::AccountNetwork(Ask ask)
    : _ask(std::move(ask)) {}

bool AccountNetwork::IsOffered() const {
    return !Service<ServerData>().AccountsUrl.empty();
}

Task<> AccountNetwork::Initialize() {
    if (!IsOffered()) co_return;
    const auto& preferences = Service<Preferences>();
    AccessToken kept{preferences.GetText(userKey), preferences.GetText(tokenKey)};
    // Half a login is none: both the user and the token must be there.
    if (!kept.userId.empty() && !kept.text.empty()) _token = std::move(kept);
    // Also set when no login was kept; it stays false only while no address is set.
    _isInitialized = true;
}

HttpCall AccountNetwork::Send(const std::string& path, std::string body) const {
    HttpRequest request =
        HttpRequest::Post(Service<ServerData>().AccountsUrl + path, std::move(body), "application/json");
    request.timeLimit = patience;
    if (_token) request.With("Authorization", "Bearer " + _token->text);
    return Service<HttpClient>().Send(std::move(request));
}

void AccountNetwork::LogEvent(std::string name) {
    // Nobody waits for the answer, so a lost event goes unnoticed.
    if (IsOffered()) Send("/events", nlohmann::json{{"name", std::move(name)}}.dump());
}

// Memory and preferences change together here; without a token both keys are removed.
void AccountNetwork::Keep(std::optional<AccessToken> token) {
    _token = std::move(token);
    auto& preferences = Service<Preferences>();
    for (const auto& [key, member] :
         {std::pair(userKey, &AccessToken::userId), {tokenKey, &AccessToken::text}})
        if (_token)
            preferences.Set(key, (*_token).*member);
        else
            preferences.Remove(key);
    preferences.Flush();
}

// Changes nothing unless the answer is a 200 with a JSON object whose "id" and "access_token" are
// texts that aren't empty. The token is looked up only once the user was found, so the test of
// `token` covers both pointers.
bool AccountNetwork::Take(const HttpResponse& answer) {
    if (answer.outcome != HttpOutcome::Success || answer.status != 200) return false;
    const auto json = JsonValue::Parse(answer.text);
    const JsonValue* user = json && json->IsObject() ? json->Find("id") : nullptr;
    const JsonValue* token = user ? json->Find("access_token") : nullptr;
    if (!token || !user->IsText() || !token->IsText() || user->Text().empty() || token->Text().empty())
        return false;
    Keep(AccessToken{user->Text(), token->Text()});
    return true;
}

Task<SocialNetwork::Answer> AccountNetwork::LogIn() {
    if (!IsOffered()) co_return Answer{.error = "no network is set"};
    std::string reason;
    while (true) {
        // The first round asks without a reason, each later one with the reason of the last
        // refusal. Only a login or a player who gives up ends the loop normally.
        const auto credentials = co_await _ask(reason);
        if (!credentials) co_return Answer{.isCancelled = true};
        const nlohmann::json body{{"name", credentials->name}, {"password", credentials->password}};
        // With its default handler `dump` throws on broken UTF-8 in what was typed; this one puts
        // replacement characters there.
        const HttpResponse answer =
            co_await Send("/login", body.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
        if (Take(answer)) co_return Answer{};
        reason = WhyNot(answer);
        LogWarning("[AccountNetwork] login refused: " + reason);
    }
}

Task<SocialNetwork::Answer> AccountNetwork::Renew() {
    const HttpResponse answer = co_await Send("/renew", "{}");
    if (Take(answer)) co_return Answer{};
    // Only a 401 ends the login. After a lost connection or a 500 the token stays, and a later
    // renewal can still succeed.
    if (answer.status == 401) Keep(std::nullopt);
    co_return Answer{.error = answer.status == 401 ? "the login has ended" : WhyNot(answer)};
}

void AccountNetwork::LogOut() {
    // Must come before `Keep`, since `Send` takes the authorization from the token that `Keep`
    // removes.
    Send("/logout", "{}");
    Keep(std::nullopt);
}

} // namespace Purrfold
