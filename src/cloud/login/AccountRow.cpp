/*
 * Shows in the settings how the player's account stands, and lets him log in, log out or remove
 * his cloud save. Changes of the saves, the language or the login all lead to `Refresh`, which
 * works out the whole row anew from the services and so keeps no state of its own. Logging in and
 * removing run as tasks of their own that don't need the row any more.
 */
#include "cloud/login/AccountRow.h"

#include "cloud/save/CloudSaves.h"
#include "data/formats/CatalogueLookups.h"
#include "device/settings/SettingsWindow.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/Account.h"
#include "state/outside/Reporting.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Does nothing when the settings aren't open, as can happen when a login ends after the player has
// left them.
void CloseSettings() {
    if (Window* settings = Service<IWindowManager>().GetWindow(SettingsWindow::Id)) settings->Close();
}

// Goes on when the settings are closed.
Task<> AskAndRemove() {
    auto* window = Service<IWindowManager>().Show<MessageWindow>({.title = Translate("cloud_remove_title"),
                                                                  .text = Translate("cloud_remove_text"),
                                                                  .yes = Translate("cloud_remove"),
                                                                  .no = Translate("cloud_keep"),
                                                                  .figure = "cat/siamese"});
    // Without a window there is no consent, so nothing is removed.
    if (!window) co_return;
    const auto answer = co_await window->Closed();
    if (answer != DialogButtonType::Yes) co_return;
    Service<IGameLogging>().OnDeleteCloudSave();
    // The logout waits for the result: if the removal fails, the player stays logged in and is
    // shown the connection error.
    const bool isGone = co_await Service<CloudSaves>().RemoveCloudSave();
    if (isGone)
        Service<ISocialLogin>().LogOut(); // else the next save would bring it back
    else
        ShowInfo("ConnectionErrorWindow");
}

} // namespace

void AccountRow::OnStarted() {
    Life() += Owner().NeedChild("Change").Need<Button>().clicked.Connect([this] { Press(); });
    // The handler captures nothing of the row and lets go of the task, so closing the settings
    // afterwards doesn't take the question away.
    Life() += Owner().NeedChild("Remove").Need<Button>().clicked.Connect([] {
        Service<IGameLogging>().OnDeleteWindowOpened();
        Spawn(AskAndRemove()).Release();
        CloseSettings();
    });
    Life() += Service<CloudSaves>().changed.Connect([this] { Refresh(); });
    Life() += SettingsPreset::OnLanguageChanged().Connect([this] { Refresh(); });
    Life() += Service<ISocialLogin>().loggedInChanged.Connect([this](bool isLoggedIn) {
        Refresh();
        if (isLoggedIn) CloseSettings();
    });
    Refresh();
}

void AccountRow::Refresh() {
    const auto& login = Service<ISocialLogin>();
    const auto& saves = Service<CloudSaves>();
    // The first match wins, so the order counts. A player who is logged in while the conflict is
    // unresolved reads "cloud_not_yet"; one whose login was lost reads "account_lost" rather than
    // "account_signed_out".
    const char* text = !login.IsOffered()           ? "account_this_device_only"
                       : saves.IsConflictResolved() ? "account_signed_in"
                       : login.IsLoggedIn()         ? "cloud_not_yet"
                       : login.IsDisconnected()     ? "account_lost"
                                                    : "account_signed_out";
    SetText("Text", Translate(text));
    Owner().NeedChild("Alert").SetActive(login.IsDisconnected());
    Owner().NeedChild("Change").SetActive(login.IsOffered());
    // Being logged in isn't enough: removal is offered only once the conflict between the saves is
    // resolved.
    Owner().NeedChild("Remove").SetActive(saves.IsConflictResolved());
    SetText("Change/Text", Translate(login.IsLoggedIn() ? "account_sign_out" : "account_sign_in"));
}

// One button serves both ways, by the state at the moment of the tap. The login goes into the
// coroutine as a parameter, because captures would live in the temporary lambda, which is gone
// before the task ends.
void AccountRow::Press() {
    auto& login = Service<ISocialLogin>();
    if (login.IsLoggedIn()) return login.LogOut();
    // It goes on when the settings are closed.
    Spawn([](ISocialLogin& network) -> Task<> { co_await network.LogIn(); }(login)).Release();
}

} // namespace Purrfold
