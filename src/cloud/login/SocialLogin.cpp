/*
 * Stands between the game and a social network: it starts the network, lets several callers share
 * one login, and tells listeners when the login changes. Whether the player is logged in is read
 * from the network's token, while a preference remembers whether he should be. The two together
 * tell a lost login from a logout.
 */
#include "cloud/login/SocialLogin.h"

#include "device/consent/GDPRService.h"
#include "engine/files/Preferences.h"

namespace Purrfold {

SocialLogin::SocialLogin(std::unique_ptr<SocialNetwork> network)
    : _network(std::move(network)) {}

void SocialLogin::Initialize() {
    // A second call does nothing while the start is running or once it is done.
    if (!IsReady() && !_start.IsConnected()) _start = Spawn(Start());
}

Task<> SocialLogin::Start() {
    try {
        co_await _network->Initialize();
    } catch (const std::exception& error) {
        // Only logged, so that `SetReady` below is reached in any case.
        LogException("SocialLogin", error);
    }
    if (_network->IsInitialized())
        LogEvent("activate_app");
    else if (_network->IsOffered())
        LogError("[SocialLogin] the social network failed to initialize; the game goes on without it");
    SetReady();
}

// `Remember` stores 1 at a login and 0 at a logout. A 1 without a login thus means it was lost,
// for instance by a refused renewal.
bool SocialLogin::IsDisconnected() const {
    return !IsLoggedIn() && Service<Preferences>().GetInt(WasLoggedInKey) > 0;
}

// The preference is written before the listeners are called, so one that asks `IsDisconnected`
// gets the new state.
void SocialLogin::Remember(bool isLoggedIn) {
    auto& preferences = Service<Preferences>();
    preferences.Set(WasLoggedInKey, std::int64_t(isLoggedIn));
    preferences.Flush();
    loggedInChanged(isLoggedIn);
}

// Goes on when whoever asked has gone meanwhile.
Task<bool> SocialLogin::LogIn() {
    if (IsLoggedIn()) co_return true;
    // The first caller starts the login and later ones wait for the same source. Each holds a
    // copy, since `RunLogin` resets `_pending` before it completes.
    if (!_pending) {
        const TaskSource<bool> pending = _pending.emplace();
        _login = Spawn(RunLogin(pending));
        co_return co_await pending;
    }
    const TaskSource<bool> pending = *_pending;
    co_return co_await pending;
}

Task<> SocialLogin::RunLogin(TaskSource<bool> pending) {
    LogInfo("Social login started");
    SocialNetwork::Answer answer;
    try {
        answer = co_await _network->LogIn();
    } catch (const std::exception& error) {
        answer.error = error.what();
    }
    // Reset before anybody is told, so that a listener who calls `LogIn` again doesn't join a
    // login that is already over.
    _pending.reset();
    // The login state decides, not the answer: an empty error alone is no success.
    if (IsLoggedIn()) {
        LogInfo("Social login successful.");
        Remember(true);
    } else if (answer.isCancelled) {
        LogInfo("Social login cancelled");
    } else {
        LogWarning("Could not log in. Reason: " + answer.error);
    }
    pending.Complete(IsLoggedIn());
}

// False doesn't always mean logged out: without a connection the renewal fails, yet the token may
// remain, and then no listener is called.
Task<bool> SocialLogin::Renew() {
    if (!IsLoggedIn()) co_return false;
    const auto answer = co_await _network->Renew();
    if (!answer.error.empty()) LogWarning("The social network renews no login. Reason: " + answer.error);
    // The preference stays: the player hasn't logged out, and is asked to come back.
    if (!IsLoggedIn()) loggedInChanged(false);
    co_return answer.error.empty() && IsLoggedIn();
}

void SocialLogin::LogEvent(std::string_view name) {
    if (IGDPRService::IsAccepted()) _network->LogEvent(std::string(name));
}

void SocialLogin::LogOut() {
    if (!IsLoggedIn()) return;
    LogInfo("Social login: logging out");
    _network->LogOut();
    Remember(false);
}

} // namespace Purrfold
