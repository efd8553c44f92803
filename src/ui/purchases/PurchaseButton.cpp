#include "ui/purchases/PurchaseButton.h"

#include "data/catalogue/PresetsLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/templates/ComponentRegistry.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"
#include "state/settings/SettingsPreset.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

std::string Text(std::string_view key) {
    return Service<ITranslateManager>().Get(key);
}

void Tell(std::string_view title, std::string_view text) {
    Service<IWindowManager>().Show<MessageWindow>({Text(title), Text(text), Text("got_it"), ""});
}

} // namespace

void AddPurchaseComponents(ComponentRegistry& registry) {
    registry.Add<PurchaseButton>("PurchaseButton");
}

void PurchaseButton::OnCreated() {
    _button = &Need<Button>();
    Life() += _button->clicked.Connect([this] { Buy(); });
    Life() += Service<Purchases>().underWayChanged.Connect([this] { Refresh(); });
    Refresh();
}

void PurchaseButton::Sell(std::string productId) {
    _productId = std::move(productId);
    Refresh();
}

void PurchaseButton::Buy() {
    if (_state != State::Ready || !AskWhetherPurchasesAreOn()) return;
    Run(Follow());
}

Task<> PurchaseButton::Follow() {
    if (std::exchange(_isFollowing, true)) co_return;
    auto buying = Service<Purchases>().Buy(_productId);
    Refresh();
    const PurchaseStatus status = co_await buying;
    _isFollowing = false;
    Refresh();
    ShowPurchaseResult(status);
    ended(status);
}

void PurchaseButton::Refresh() {
    const PresetData* preset = PresetsLoader::Instance().Get(_productId);
    const bool isUnderWay = _isFollowing || Service<Purchases>().IsUnderWay(_productId);
    _state = !preset              ? State::Nothing
             : isUnderWay         ? State::UnderWay
             : !preset->InLimit() ? State::Owned
                                  : State::Ready;
    _button->SetInteractable(_state == State::Ready);
    if (Object* waiting = Owner().Child("Waiting")) waiting->SetActive(_state == State::UnderWay);
    if (Object* text = Owner().Child("Text")) {
        text->SetActive(_state != State::UnderWay);
        text->Need<Label>().SetText(_state == State::Owned   ? Text("bought")
                                    : _state == State::Ready ? preset->GetPrice()
                                                             : "");
    }
    if (_state == State::UnderWay && !_isFollowing) Run(Follow());
}

bool AskWhetherPurchasesAreOn() {
    if (SettingsPreset::GameSettings().purchases) return true;
    Tell("ui_purchases", "ui_cannot_purchase");
    return false;
}

void ShowPurchaseResult(PurchaseStatus status) {
    switch (status) {
    case PurchaseStatus::Undefined:
    case PurchaseStatus::Success:
        return;
    case PurchaseStatus::Failed:
    case PurchaseStatus::Canceled:
        return Tell("ui_purchases", "ui_purchase_canceled");
    case PurchaseStatus::NotConnected:
        return Tell("internet_connection_error", "internet_connection_error_annotation");
    case PurchaseStatus::Pending:
    case PurchaseStatus::Busy:
        return Tell("ui_purchases", "ui_purchase_in_process");
    }
}

} // namespace Purrfold
