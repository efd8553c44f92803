/*
 * Offers ways to more power: buying up to the maximum, watching a video, or waiting for the next
 * piece. UpdateView draws everything anew from the player's state and restarts the countdown; it
 * runs at the opening, when the power changes and when the videos' availability does.
 * _hasPowerCome remembers a change while the window was open, and without one, closing points the
 * player home. The result starts as Cancel and turns to Yes or No once a purchase has been tried.
 */
#include "screens/level/PowerWindow.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/settings/LinkSettings.h"
#include "data/texts/Localization.h"
#include "data/texts/TimeUtil.h"
#include "engine/time/Scheduler.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "level/PowerReplenishment.h"
#include "screens/items/CloudWindows.h"
#include "state/Clock.h"
#include "state/outside/Ads.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"
#include "ui/money/Paying.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/ItemCollectionRewardWindow.h"

namespace Purrfold {

namespace {

constexpr const char* adPlacement = "advertising_placement_name";

int PowerOfVideo() {
    const ADSettings* placement = Service<IADSettingsProvider>().Settings().Find(adPlacement);
    // An unknown placement gives 0, and UpdateView then hides the video button.
    return placement ? placement->PowerReward : 0;
}

// The placement gives its power itself, as much as there is room for.
Task<> WatchForPower() {
    // Read before the video, because the power it brings uses up the room. With 28 of 30 and a
    // video worth 5, the present shows 2.
    const int room = ConstantsLoader::Instance().Get().PowerMax - Player().Power();
    if (!co_await WatchVideo(adPlacement)) co_return;
    Service<IGameLogging>().BalanceGet("0:0:0:1", "fish_ad_view");
    ItemCollectionRewardWindow::Args present;
    present.picture = &Service<Sprites>().Get("fish_2");
    present.title = Translate("new_reward_wnd_video_title");
    present.source = ItemCollectionRewardWindow::Source::Fish;
    present.fish = std::min(PowerOfVideo(), room);
    Service<IWindowManager>().Show<ItemCollectionRewardWindow>(std::move(present));
}

// Who lacks power on the map can do something at home meanwhile.
void PointHome() {
    if (Player().IsCampEnabled && Service<Location>().IsMap()) ShowForceToCamp();
}

} // namespace

void SuggestIncreasePowerToMaxWindow::SetArgs(const Args&) {
    SetResult(DialogButtonType::Cancel);
    OnClick("Window/Buttons/Buy", [this] { Run(BuyBtnClick()); });
    // Unlike the buying, the watching uses nothing of this window and need not end with it.
    OnClick("Window/Buttons/Video", [] { Spawn(WatchForPower()).Release(); });
    Life() += CloseWindowStream().Subscribe([this](const WindowResult&) {
        if (!_hasPowerCome) PointHome();
    });
    UpdateView();
}

void SuggestIncreasePowerToMaxWindow::OnStarted() {
    AnimatedWindow::OnStarted();
    Subscribe(Player(), *this, PlayerJState::PowerProperty, [this](ISubscription&) {
        // Set before the redraw, and from now on closing no longer points home.
        _hasPowerCome = true;
        UpdateView();
    });
    Life() += Service<IADManager>().IsRewardedVideoAvailable().Subscribe([this](bool) { UpdateView(); });
}

void SuggestIncreasePowerToMaxWindow::UpdateView() {
    const int power = Player().Power(), most = ConstantsLoader::Instance().Get().PowerMax;
    const MoneyList price = FixPrice(PowerReplenishment::GetIncreasePowerToMaxPrice());
    Owner().NeedChild("Window/Title/Text").Need<Localization>().SetKey(power > 0 ? "fish" : "ui_power_title");
    SetText("Window/Body/Amount", std::to_string(power) + "/" + std::to_string(most));
    // An empty price means there is nothing to buy, so the button goes.
    Owner().NeedChild("Window/Buttons/Buy").SetActive(!price.empty());
    SetText("Window/Buttons/Buy/Text", StuffViewer::PrintMoney(price));
    Object& video = Owner().NeedChild("Window/Buttons/Video");
    // Shown only where there is room for power and the placement gives some. While no video is at
    // hand, the button stays in sight but can't be pressed.
    video.SetActive(power < most && PowerOfVideo() > 0);
    video.Need<Button>().SetInteractable(Service<IADManager>().ContentHasAvailable(adPlacement));
    InvalidateBackTimer();
}

// It grows by itself in some places only; elsewhere there is nothing to wait for.
void SuggestIncreasePowerToMaxWindow::InvalidateBackTimer() {
    // Every UpdateView comes through here. The old countdown has to stop even when no new one
    // follows, as at full power.
    _backTimer.Disconnect();
    const auto& location = Service<Location>();
    const bool grows = location.IsMap() || location.IsSpecialLevel();
    const std::int64_t due = PowerReplenishment::SecondsToNext();
    const bool isShown = grows && Player().Power() < ConstantsLoader::Instance().Get().PowerMax;
    Owner().NeedChild("Window/Body/BackTimer").SetActive(isShown);
    if (!isShown) return;
    _secondsLeft = due;
    const auto show = [this] {
        SetText("Window/Body/BackTimer", TextTemplate::Tpl(Translate("power_backtimer_increase_wnd"),
                                                           {{"0", TimeUtil::Format(double(_secondsLeft))}}));
    };
    show();
    // From 90 the text goes to 89 after one real second, and at 0 the window closes. The flag is
    // set first, so that this closing doesn't point home. While the question about gems is open
    // the window stays, and a later tick tries again. The lambda holds a copy of show, which is a
    // local and gone by then.
    _backTimer = Service<Scheduler>().Every(RealSeconds{1}, [this, show] {
        if (--_secondsLeft > 0) return show();
        _hasPowerCome = true;
        if (!_isAsking) CloseMe();
    });
}

// Asks only if the price can be paid; otherwise it goes straight to the sale, whose answer leads
// to the shop. Locked gems get a refusal and leave the result as it was. Any other answer but Sold
// sets No and opens the shop.
Task<> SuggestIncreasePowerToMaxWindow::BuyBtnClick() {
    MoneyList price = FixPrice(PowerReplenishment::GetIncreasePowerToMaxPrice());
    // Who lacks the gems is led to the shop instead.
    if (!FindMissing(price)) {
        // Keeps the countdown from closing the window beneath the question.
        _isAsking = true;
        const bool isWanted =
            co_await AgreesToGems(price, Translate("fish"), &Service<Sprites>().Get("fish_2"));
        _isAsking = false;
        if (!isWanted) co_return;
        // Power that came during the question can change the price, so the sale must not use the
        // old one.
        price = FixPrice(PowerReplenishment::GetIncreasePowerToMaxPrice()); // some may have come meanwhile
    }
    const SaleAnswer answer = Player().BuyIncreasePowerToMax(price);
    if (answer == SaleAnswer::GemsLocked) {
        ShowRefusal(answer, price);
        co_return;
    }
    const bool isPaid = answer == SaleAnswer::Sold;
    SetResult(isPaid ? DialogButtonType::Yes : DialogButtonType::No);
    if (isPaid) co_return;
    Service<Doors>().packs(MoneyName::GEMS);
    // Waits for the shop itself, since other windows closing are reported here too.
    _shop = Service<IWindowManager>().WindowClosedStream().Subscribe([this](const std::string& id) {
        if (id == "ShopWindow") OnShopClosed();
    });
}

void SuggestIncreasePowerToMaxWindow::OnShopClosed() {
    // Still too little: the window goes. With enough he finds it open and can press the button
    // again.
    if (FindMissing(PowerReplenishment::GetIncreasePowerToMaxPrice())) CloseMe();
}

void SuggestIncreasePowerToMaxWindow::CloseMe() {
    // No tick should reach a window that is already closing.
    _backTimer.Disconnect();
    Close();
}

} // namespace Purrfold
