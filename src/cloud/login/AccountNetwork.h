#pragma once

#include "cloud/login/SocialNetwork.h"
#include "engine/net/HttpClient.h"

#include <functional>

namespace Purrfold {

// Accounts with a name and a password on the server that is set in `ServerData`; an unknown name becomes a
// new account.
class AccountNetwork final : public SocialNetwork {
public:
    struct Credentials {
        std::string name, password;
    };
    // Empty when the player changed his mind. `reason` is why the last ones didn't do, if there were any.
    using Ask = std::function<Task<std::optional<Credentials>>(std::string reason)>;
    explicit AccountNetwork(Ask ask);

    bool IsOffered() const override;
    bool IsInitialized() const override { return _isInitialized; }
    Task<> Initialize() override;
    void LogEvent(std::string name) override;

    std::optional<AccessToken> Token() const override { return _token; }
    Task<Answer> LogIn() override;
    Task<Answer> Renew() override;
    void LogOut() override;

private:
    HttpCall Send(const std::string& path, std::string body) const;
    bool Take(const HttpResponse& answer);
    void Keep(std::optional<AccessToken> token);

    Ask _ask;
    std::optional<AccessToken> _token;
    bool _isInitialized = false;
};

} // namespace Purrfold
