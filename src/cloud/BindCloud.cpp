#include "cloud/BindCloud.h"

#include "cloud/login/AccountNetwork.h"
#include "cloud/login/SocialLogin.h"

namespace Purrfold {

namespace {

// Nobody can be asked yet.
Task<std::optional<AccountNetwork::Credentials>> AskForAccount(std::string) {
    co_return std::nullopt;
}

} // namespace

void BindCloud(GameContext& context) {
    auto& login = context.Bind(std::make_unique<SocialLogin>(std::make_unique<AccountNetwork>(&AskForAccount)));
    context.Lend<ISocialLogin>(&login);
}

} // namespace Purrfold
