// What a social network does for the game: it knows who the player is.
#pragma once

#include "state/outside/Account.h"

namespace Purrfold {

class SocialNetwork {
public:
    virtual ~SocialNetwork() = default;

    virtual bool IsOffered() const = 0;
    virtual bool IsInitialized() const = 0;
    // Finds a login that was made in an earlier run.
    virtual Task<> Initialize() = 0;
    virtual void LogEvent(std::string name) = 0;

    virtual std::optional<AccessToken> Token() const = 0; // while the player is logged in
    struct Answer {
        bool isCancelled = false;
        std::string error = {};
    };
    virtual Task<Answer> LogIn() = 0;
    virtual Task<Answer> Renew() = 0; // an answer without a token afterwards: log in again
    virtual void LogOut() = 0;
};

} // namespace Purrfold
