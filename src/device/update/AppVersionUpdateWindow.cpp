#include "device/update/AppVersionUpdateWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/texts/UrlManager.h"
#include "device/support/WebPage.h"
#include "device/update/AppVersionUpdateChecker.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameLogging.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void AppVersionUpdateWindow::SetArgs(const Args& args) {
    if (args.mode == Mode::Undefined)
        throw std::invalid_argument("AppVersionUpdateWindow was opened without a mode");
    const bool isOffer = args.mode == Mode::Update;
    const std::string texts = isOffer ? "update_wanted_wnd_" : "update_reward_wnd_";
    SetText("Window/Title/Text", Translate(texts + "title"));
    SetText("Window/Body/Description", Translate(texts + "description"));
    SetText("Window/Buttons/Ok/Text", Translate(texts + "continue_btn"));
    Owner().NeedChild("Window/Buttons/Later").SetActive(isOffer);
    OnClick("Window/Buttons/Ok", [this] { CloseWith(DialogButtonType::Yes); });
    OnClick("Window/Buttons/Later", [this] { CloseWith(DialogButtonType::Cancel); });
    Object& picture = Owner().NeedChild("Window/Body/Picture");
    picture.Need<Image>().SetSprite(isOffer ? "hud_home" : "chest_2");
    constexpr float up = 10, seconds = 2;
    const Vec2 place = picture.Position();
    picture.SetPosition(place - Vec2{0, up});
    Tween::Move(picture, place + Vec2{0, up}, seconds).With(Ease::InOutQuad).Loops(Endless, Loop::Yoyo);
}

namespace {

using Mode = AppVersionUpdateWindow::Mode;

Task<bool> Ask(Mode mode) {
    co_await NextFrame();
    auto* window = Service<IWindowManager>().Show<AppVersionUpdateWindow>({mode}, {.isUnique = true});
    if (!window) co_return false;
    co_return co_await window->Closed() == DialogButtonType::Yes;
}

Task<> LookForUpdate() {
    constexpr int newcomer = 9; // cat power
    constexpr RealSeconds afterArriving{0.5};
    co_await Wait(afterArriving);
    if (!Service<Location>().IsCamp() || Player().CatPower() <= newcomer) co_return;
    auto& checker = Service<AppVersionUpdateChecker>();
    auto& reports = Service<IGameLogging>();
    const bool hasReward = co_await checker.IsRewardAvailable();
    if (hasReward) {
        reports.ShowUpdateRewardWindow(checker.UpdateWanted(), checker.RunningVersion());
        const bool isTaken = co_await Ask(Mode::Reward);
        if (!isTaken) co_return;
        checker.TakeReward();
        co_return;
    }
    const bool hasUpdate = co_await checker.CheckForUpdate();
    if (!hasUpdate) co_return;
    reports.ShowUpdateAvailableWindow(checker.UpdateWanted(), checker.RunningVersion(),
                                      checker.ActualAppVersion());
    const bool isWanted = co_await Ask(Mode::Update);
    checker.SetCurrentTimeAsLastCheck(isWanted);
    if (isWanted) ShowWebPage(Service<UrlManager>().GetUrl("store"));
    reports.UpdateAvailableWindowResult(isWanted);
}

struct UpdateWatch {
    Connection looking;
    Connection arriving = Service<GameScene>().arrived.Connect([this] { looking = Spawn(LookForUpdate()); });
};

} // namespace

void WatchForUpdates() {
    Service<UpdateWatch>();
}

} // namespace Purrfold
