#pragma once

#include "cloud/login/SocialNetwork.h"
#include "framework/startup/GameService.h"

#include <memory>

namespace Purrfold {

// Remembers whether the player was ever logged in, so that a lost login is told from none.
class SocialLogin final : public ISocialLogin, public GameService<IGameService> {
public:
    static constexpr const char* WasLoggedInKey = "fb_is_logged_in";
    explicit SocialLogin(std::unique_ptr<SocialNetwork> network);

    // Ready whatever the network does: the game runs without it, too.
    void Initialize() override;

    bool IsOffered() const override { return _network->IsOffered(); }
    std::optional<AccessToken> Token() const override { return _network->Token(); }
    bool IsDisconnected() const override;
    Task<bool> LogIn() override;
    Task<bool> Renew() override;
    void LogOut() override;
    void LogEvent(std::string_view name) override;

private:
    Task<> Start();
    Task<> RunLogin(TaskSource<bool> pending);
    void Remember(bool isLoggedIn);

    std::unique_ptr<SocialNetwork> _network;
    std::optional<TaskSource<bool>> _pending; // a login that several wait for
    Connection _start, _login;
};

} // namespace Purrfold
