/*
 * Derives the look of a purchase button from its product, the player's holdings and the purchases
 * under way. Refresh alone decides the state, and runs whenever one of these may have changed. A
 * press goes through Buy to Follow, which waits for the result, refreshes, tells the player and
 * then raises `ended`. Refresh starts Follow by itself when the product is already being bought.
 * OnCreated must run before Sell, since Refresh uses the button found there.
 */
#include "ui/purchases/PurchaseButton.h"

#include "data/catalogue/PresetsLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/settings/IAPSettingsProvider.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/money/Paying.h"
#include "ui/purchases/PurchaseCanceledWindow.h"
#include "ui/windows/ErrorWindow.h"
#include "ui/windows/InfoWindows.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

// Until nothing runs any more. What was paid for late comes when nobody follows it any longer.
void TellThatItRuns() {
    // Several buttons may report the same thing, so a window that is already open is left as it
    // is.
    if (Service<IWindowManager>().GetWindow("PurchaseInProcessWindow")) return;
    MessageWindow* window = ShowInfo("PurchaseInProcessWindow");
    if (!window) return;
    // Looks again on both signals, and closes once the count is zero. Both connections hang on the
    // window's Life, as the lambda holds a bare pointer to it.
    const auto look = [window] {
        if (Service<Purchases>().CountUnderWay() == 0) window->Close();
    };
    window->Life() += Service<Purchases>().underWayChanged.Connect(look);
    window->Life() += Service<Purchases>().delivered.Connect([look](const std::string&) { look(); });
}

void TellThatNothingWasBought() {
    auto& windows = Service<IWindowManager>();
    if (!windows.GetWindow(PurchaseCanceledWindow::Id)) windows.Show<PurchaseCanceledWindow>();
}

void TellThatNothingIsConnected() {
    if (!Service<IWindowManager>().GetWindow("ErrorWindow"))
        ShowError(Translate("internet_connection_error"), Translate("internet_connection_error_annotation"));
}

// A subscription can be made longer only so far.
bool CanHaveMore(const PresetData& preset) {
    // Without a player or a held subscription, the limit of the preset decides alone.
    if (!preset.InLimit()) return false;
    const auto* player = PlayerPersistence::Instance().Find();
    const auto held = player ? player->GetSubscription(preset.StoreID) : nullptr;
    return !held || held->CanBeBought({preset.StoreID, preset.NumID, preset.SubscriptionDuration});
}

} // namespace

void AddPurchaseComponents(ComponentRegistry& registry) {
    registry.Add<PurchaseButton>("PurchaseButton");
}

void PurchaseButton::OnCreated() {
    _button = &Need<Button>();
    Life() += _button->clicked.Connect([this] { Buy(); });
    Life() += Service<Purchases>().underWayChanged.Connect([this] { Refresh(); });
    Life() += Service<Purchases>().delivered.Connect([this](const std::string&) { Refresh(); });
    Refresh();
}

void PurchaseButton::Sell(std::string productId) {
    _productId = std::move(productId);
    const PresetData* preset = PresetsLoader::Instance().Get(_productId);
    const IAPSettings* settings = preset ? FindIAPSettings(preset->NumID) : nullptr;
    // Read once and passed on by Follow, so the gift stays the same until Sell is called again. A
    // negative index, or a product without settings, gives 0.
    _gift = settings ? std::max(0, settings->GetCurrentRewardIndex()) : 0;
    Refresh();
}

// The state is tested first, so a press on a button that isn't ready opens no window.
void PurchaseButton::Buy() {
    if (_state != State::Ready || !MayPurchase()) return;
    Run(Follow());
}

Task<> PurchaseButton::Follow() {
    // The flag is set before the purchase starts: a signal raised meanwhile leads into Refresh,
    // which would otherwise start a second Follow.
    if (std::exchange(_isFollowing, true)) co_return;
    auto buying = Service<Purchases>().Buy(_productId, _gift);
    Refresh();
    const PurchaseStatus status = co_await buying;
    // Cleared before Refresh, or the button's own flag would keep it in UnderWay.
    _isFollowing = false;
    Refresh();
    ShowPurchaseResult(status);
    // Comes last, because a listener may close the window that holds this button; no member is
    // touched afterwards.
    ended(status);
}

void PurchaseButton::Refresh() {
    const PresetData* preset = PresetsLoader::Instance().Get(_productId);
    const bool isUnderWay = _isFollowing || Service<Purchases>().IsUnderWay(_productId);
    const bool isBought = preset && (!CanHaveMore(*preset) || Service<Purchases>().WaitsAtHome(_productId));
    // The order matters: a product that is being bought shows as waiting even if it also counts as
    // bought. The price below is read only in Ready, where the preset is known to exist.
    _state = !preset ? State::Nothing : isUnderWay ? State::UnderWay : isBought ? State::Owned : State::Ready;
    _button->SetInteractable(_state == State::Ready);
    if (Object* waiting = Owner().Child("Waiting")) waiting->SetActive(_state == State::UnderWay);
    if (Object* text = Owner().Child("Text")) {
        text->SetActive(_state != State::UnderWay);
        text->Need<Label>().SetText(_state == State::Owned   ? Translate("bought")
                                    : _state == State::Ready ? preset->GetPrice()
                                                             : "");
    }
    // Joins a purchase that began elsewhere. Follow sets its flag and calls Refresh again, and
    // that inner call stops short of this step.
    if (_state == State::UnderWay && !_isFollowing) Run(Follow());
}

// Pending and Busy share a window, as something is still running in both cases.
void ShowPurchaseResult(PurchaseStatus status) {
    switch (status) {
    case PurchaseStatus::Undefined:
    case PurchaseStatus::Success:
        return;
    case PurchaseStatus::Failed:
    case PurchaseStatus::Canceled:
        return TellThatNothingWasBought();
    case PurchaseStatus::NotConnected:
        return TellThatNothingIsConnected();
    case PurchaseStatus::Pending:
    case PurchaseStatus::Busy:
        TellThatItRuns();
    }
}

// One class serves two layouts, told apart by their ids.
void RegisterPurchaseWindows(WindowManager& windows) {
    windows.Register<PurchaseCanceledWindow>("Windows/PurchaseCanceled");
    windows.Register<PurchaseCanceledWindow>("Windows/PurchaseCanceledIos", PurchaseCanceledWindow::IosId);
}

} // namespace Purrfold
