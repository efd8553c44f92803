#include "cloud/login/AccountRow.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "state/outside/SocialLogin.h"

namespace Purrfold {

void AccountRow::OnStarted() {
    Life() += Owner().NeedChild("Change").Need<Button>().clicked.Connect([this] { Press(); });
    Life() += Service<ISocialLogin>().loggedInChanged.Connect([this](bool) { Refresh(); });
    Refresh();
}

void AccountRow::Refresh() {
    const auto& login = Service<ISocialLogin>();
    const char* text = !login.IsOffered()       ? "account_this_device_only"
                       : login.IsLoggedIn()     ? "account_signed_in"
                       : login.IsDisconnected() ? "account_lost"
                                                : "account_signed_out";
    Owner().NeedChild("Text").Need<Label>().SetText(Translate(text));
    Owner().NeedChild("Alert").SetActive(login.IsDisconnected());
    Owner().NeedChild("Change").SetActive(login.IsOffered());
    Owner().NeedChild("Change/Text").Need<Label>().SetText(
        Translate(login.IsLoggedIn() ? "account_sign_out" : "account_sign_in"));
}

void AccountRow::Press() {
    auto& login = Service<ISocialLogin>();
    if (login.IsLoggedIn()) return login.LogOut();
    // It goes on when the settings are closed.
    Spawn([](ISocialLogin& network) -> Task<> { co_await network.LogIn(); }(login)).Release();
}

} // namespace Purrfold
