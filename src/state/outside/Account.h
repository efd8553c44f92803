// The player's account in the social network, as everybody sees it. Nobody can log in until the cloud floor
// binds its own.
//
//     if (const auto token = Service<ISocialLogin>().Token()) Send(token->userId, token->text);
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"

#include <optional>
#include <string>

namespace Purrfold {

// Never log the text: who has it is the player.
struct AccessToken {
    std::string userId, text;
};

class ISocialLogin {
public:
    virtual ~ISocialLogin() = default;

    // There is a network to log in to. Without one the game saves on this device only.
    virtual bool IsOffered() const { return false; }
    virtual std::optional<AccessToken> Token() const { return std::nullopt; } // while logged in
    bool IsLoggedIn() const { return Token().has_value(); }
    // He was logged in once, and is no more without having logged out.
    virtual bool IsDisconnected() const { return false; }

    // True when he is logged in afterwards. He may change his mind.
    virtual Task<bool> LogIn() { co_return false; }
    virtual void LogOut() {}
    // A server found the token too old: gets another for the same account. False when the network is out of
    // reach, or wants the player to log in again; then he is logged in no more.
    virtual Task<bool> Renew() { co_return false; }
    // The network counts how often its people come back to the game.
    virtual void LogEvent(std::string_view /*name*/) {}

    // By the player or because the network wants it; not for a login that the start finds.
    Signal<bool> loggedInChanged;
};

} // namespace Purrfold
