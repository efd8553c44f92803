/*
 * Each arrival in the game scene starts a short search: after a pause it asks the checker first
 * for an owed gift, then for a newer version. What it finds goes to News as an opener, which shows
 * the window and starts a coroutine that waits for it to close. That coroutine hands the answer
 * back to the checker, so the window itself only fills in its texts and closes with a button type.
 */
#include "device/update/AppVersionUpdateWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/texts/UrlManager.h"
#include "device/support/WebPage.h"
#include "device/update/AppVersionUpdateChecker.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameScene.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/News.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

namespace {

// One after another, when there are several.
Task<> ShowGifts(Object& picture) {
    constexpr RealSeconds firstStays{3}, othersStay{4};
    std::vector<const Sprite*> gifts;
    // Rewards that have no display or no picture are left out, so the list can be empty even when
    // there are rewards.
    for (const StuffPointer& stuff : AppVersionUpdateChecker::Rewards())
        if (const auto display = Describe(stuff); display && display->picture)
            gifts.push_back(display->picture);
    picture.SetActive(!gifts.empty());
    if (gifts.empty()) co_return;
    picture.Need<Image>().SetSprite(gifts.front());
    if (gifts.size() > 1) co_await Wait(firstStays);
    // Endless with several gifts: it stops only when the task is cut. With three gifts, next runs
    // 1, 2, 3 and shows places 1, 2, 0. A single gift never enters the loop and simply stays.
    for (std::size_t next = 1; gifts.size() > 1; ++next) {
        picture.Need<Image>().SetSprite(gifts[next % gifts.size()]);
        Tween::PunchScale(picture, {0.2f, 0.2f}, 1);
        co_await Wait(othersStay);
    }
}

} // namespace

void AppVersionUpdateWindow::SetArgs(const Args& args) {
    // Args starts out as Undefined, so a forgotten mode fails here, before any text or button is
    // touched.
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
    // Spawn's Connection has to be kept: dropped here, it would cut the task at once. Life() holds
    // it for as long as the pictures may change.
    Life() += Spawn(ShowGifts(picture));
    constexpr float up = 10, seconds = 2;
    // Read before the picture is shifted, so that the swing stays centred on its laid-out place:
    // from 10 below to 10 above, 2 seconds each way.
    const Vec2 place = picture.Position();
    picture.SetPosition(place - Vec2{0, up});
    Tween::Move(picture, place + Vec2{0, up}, seconds).With(Ease::InOutQuad).Loops(Endless, Loop::Yoyo);
}

namespace {

using Mode = AppVersionUpdateWindow::Mode;

Task<> ThankForUpdate(AppVersionUpdateWindow& window) {
    auto& checker = Service<AppVersionUpdateChecker>();
    Service<IGameLogging>().ShowUpdateRewardWindow(checker.UpdateWanted(), checker.RunningVersion());
    // Closing in another way leaves TakeReward uncalled, so the gift is not marked as given.
    if (co_await window.Closed() == DialogButtonType::Yes) checker.TakeReward();
}

Task<> OfferUpdate(AppVersionUpdateWindow& window) {
    auto& checker = Service<AppVersionUpdateChecker>();
    auto& reports = Service<IGameLogging>();
    reports.ShowUpdateAvailableWindow(checker.UpdateWanted(), checker.RunningVersion(),
                                      checker.ActualAppVersion());
    const bool isWanted = co_await window.Closed() == DialogButtonType::Yes;
    // Both answers are stored, not just a yes, and before the web page opens, so the answer is
    // already kept when the player leaves for the store.
    checker.SetCurrentTimeAsLastCheck(isWanted);
    if (isWanted) ShowWebPage(Service<UrlManager>().GetUrl("store"));
    reports.UpdateAvailableWindowResult(isWanted);
}

void Tell(Mode mode, Task<> (*follow)(AppVersionUpdateWindow&)) {
    // The thanks have a word of their own: the offer's was heard already.
    const bool isGift = mode == Mode::Reward;
    const auto rank = isGift ? News::Rank::Day : News::Rank::Wish;
    // The opener may run after Tell has returned, so it captures mode and follow by value.
    Service<News>().Tell(isGift ? "update gift" : "update", rank, [mode, follow]() -> Window* {
        auto* window = Service<IWindowManager>().Show<AppVersionUpdateWindow>({mode}, {.isUnique = true});
        // Release lets the coroutine outlive this statement; otherwise the temporary Connection
        // would cut it before the player answers. When no window was shown, nothing is started.
        if (window) Spawn(follow(*window)).Release();
        return window;
    });
}

Task<> LookForUpdate() {
    constexpr int newcomer = 9; // cat power
    constexpr RealSeconds afterArriving{0.5};
    co_await Wait(afterArriving);
    // Checked after the wait, since the player may have left the camp meanwhile. A cat power of 9
    // is still too low; 10 is enough.
    if (!Service<Location>().IsCamp() || Player().CatPower() <= newcomer) co_return;
    auto& checker = Service<AppVersionUpdateChecker>();
    const bool hasReward = co_await checker.IsRewardAvailable();
    if (hasReward) {
        Tell(Mode::Reward, &ThankForUpdate);
        co_return;
    }
    const bool hasUpdate = co_await checker.CheckForUpdate();
    if (hasUpdate) Tell(Mode::Update, &OfferUpdate);
}

// Assigning to looking cuts the search of an earlier arrival, so two never run side by side. As
// arriving is declared last it is destroyed first, and no new search can start while looking ends.
struct UpdateWatch {
    Connection looking;
    Connection arriving = Service<GameScene>().arrived.Connect([this] { looking = Spawn(LookForUpdate()); });
};

} // namespace

void WatchForUpdates() {
    // Asking for the service makes it on first use, which connects it to the scene. Further calls
    // in the same context find it there and do not listen twice.
    Service<UpdateWatch>();
}

} // namespace Purrfold
