/*
 * Holds the start of the game until the player has accepted the terms. Initialize is ready at once
 * if the preferences already hold the consent; otherwise it spawns Ask, which shows the window
 * until it closes with Ok, stores the answer and only then reports ready. The window's links open
 * the pages of the terms and the privacy policy.
 */
#include "device/consent/GDPRService.h"

#include "data/texts/TranslateManager.h"
#include "data/texts/UrlManager.h"
#include "device/support/WebPage.h"
#include "engine/files/Preferences.h"
#include "engine/ui/Button.h"
#include "framework/windows/ScreenLocker.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/Reporting.h"

namespace Purrfold {

namespace {

void OpenPage(std::string_view link) {
    const auto page = link == "eula" ? "terms" : link == "pp" ? "privacy" : "";
    ShowWebPage(Service<UrlManager>().GetUrl(page, true));
}

} // namespace

bool IGDPRService::IsAccepted() {
    return Service<Preferences>().GetInt(GDPRService::AcceptGDPRKey) > 0;
}

void GDPRService::Initialize() {
    // A second call while the window is up must not open another one.
    if (IsReady() || _isAsking) return;
    if (IsAccepted()) return SetReady();
    _isAsking = true;
    _life += Spawn(Ask());
}

Task<> GDPRService::Ask() {
    const WallTime asked = Service<Clocks>().Wall();
    auto& lockers = Service<IScreenLockerManager>();
    // Remembered, so that the lock is put back below only if it was there before.
    const bool wasLocked = lockers.IsLocked();
    if (wasLocked) lockers.Unlock(); // the start's overlay would take the touches
    // A window that ended in any other way has agreed to nothing.
    for (;;) {
        auto* window = Service<IWindowManager>().Show<GDPRWindow>();
        if (window && co_await window->Closed() == DialogButtonType::Ok) break;
        // Without this wait a window that cannot be shown would keep the loop spinning within one
        // frame.
        co_await NextFrame();
    }
    if (wasLocked) lockers.Lock(LockerType::GameLoader);
    auto& preferences = Service<Preferences>();
    preferences.Set(AcceptGDPRKey, std::int64_t(1));
    // Written out before SetReady, so that the consent is stored by the time anything that waits
    // for it begins.
    preferences.Flush();
    // Whole seconds: 2,900 ms count as 2. Less than one second, or a clock set back meanwhile, is
    // not reported.
    const std::int64_t seconds = (Service<Clocks>().Wall().unixMilliseconds - asked.unixMilliseconds) / 1000;
    if (seconds > 0) Service<IGameLogging>().DlgImportantInfo(0, seconds);
    SetReady();
}

void GDPRWindow::SetArgs(const Args&) {
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text", texts.Get("policy_popup_title"));
    SetText("Window/Body/Description", texts.Get("policy_popup_description"));
    SetText("Window/Buttons/Accept/Text", texts.Get("policy_popup_button_title_accept"));
    Life() += Owner().NeedChild("Window/Body/Description").Need<TextLinks>().clicked.Connect(&OpenPage);
    // The one answer that ends the loop in Ask.
    OnClick("Window/Buttons/Accept", [this] { CloseWith(DialogButtonType::Ok); });
}

void GDPRWindow::OnStarted() {
    OwnCanvas().SetSortingOrder(SortingOrder);
}

} // namespace Purrfold
