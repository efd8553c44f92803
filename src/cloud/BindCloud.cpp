/*
 * Puts the cloud's parts into the game's context in two separate steps. `BindCloud` makes the
 * login, lends it out under its interface, binds the logging, and then sets up the wires that pass
 * every login change on to the player and the reports. `BindCloudSaves` makes the cloud saves,
 * starts their timer and lends them as the progress saver.
 */
#include "cloud/BindCloud.h"

#include "cloud/login/AccountRow.h"
#include "cloud/login/SignInWindow.h"
#include "cloud/login/SocialLogin.h"
#include "cloud/models/DataSources.h"
#include "cloud/models/PFDatabase.h"
#include "cloud/reports/AttributionTracker.h"
#include "cloud/reports/EventCollector.h"
#include "cloud/reports/GameLogging.h"
#include "cloud/reports/ProductAnalytics.h"
#include "cloud/save/ChooseSaveWindow.h"
#include "cloud/save/CloudSaves.h"
#include "cloud/save/IslandPicture.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/windows/WindowManager.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

// The member's initializer makes the connection, so it is enough that the struct exists.
struct LoginWires {
    Connection changed = Service<ISocialLogin>().loggedInChanged.Connect([](bool isLoggedIn) {
        // There may be no player yet; then only the reports hear of the change.
        if (auto* player = PlayerPersistence::Instance().Find()) player->SetFacebookConnected(isLoggedIn);
        auto& reports = Service<IGameLogging>();
        isLoggedIn ? reports.OnFacebookLoggedIn() : reports.OnFacebookLoggedOut();
    });
};

} // namespace

void BindCloud(GameContext& context) {
    context.Get<ComponentRegistry>().Add<AccountRow>("AccountRow");
    dynamic_cast<WindowManager&>(context.Get<IWindowManager>()).Register<SignInWindow>("Windows/SignIn");
    auto& login =
        context.Bind(std::make_unique<SocialLogin>(std::make_unique<AccountNetwork>(&AskForAccount)));
    context.Lend<ISocialLogin>(&login);
    context.Bind<IGameLogging>(
        std::make_unique<GameLogging>(context.Get<EventCollector>(), context.Get<ProductAnalytics>()));
    context.Lend<PurchaseTracker>(&context.Get<AttributionTracker>());
    // The result is dropped, since only the wires' existence matters. This stands after the login
    // is lent, because their initializer asks for `ISocialLogin`.
    context.Get<LoginWires>();
}

void BindCloudSaves(GameContext& context) {
    context.Get<ComponentRegistry>().Add<IslandPicture>("IslandPicture");
    dynamic_cast<WindowManager&>(context.Get<IWindowManager>())
        .Register<ChooseSaveWindow>("Cloud/ChooseSave");
    auto& saves = context.Bind(std::make_unique<CloudSaves>());
    saves.StartTimer();
    context.Lend<ProgressSaver>(&saves);
}

} // namespace Purrfold
