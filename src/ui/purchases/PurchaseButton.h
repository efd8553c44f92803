// The one button that buys for real money: it shows the price, waits while its product is being bought, also
// when that began elsewhere, and opens the window that the result calls for.
//
//     <include name="Buy" template="Windows/PurchaseButton"/>
//
//     auto& buy = Owner().NeedChild("Window/Buttons/Buy").Need<PurchaseButton>();
//     buy.Sell(preset.StoreID);
//     Life() += buy.ended.Connect([this](PurchaseStatus status) { if (status != PurchaseStatus::Pending)
//     Close(); });
#pragma once

#include "engine/scene/Object.h"
#include "state/outside/Purchases.h"

namespace Purrfold {

class Button;

class PurchaseButton final : public Component {
public:
    enum class State { Nothing, Ready, UnderWay, Owned };

    void Sell(std::string productId);
    const std::string& ProductId() const { return _productId; }
    // Which of the product's gifts comes with it: they change by the hour, and the one that is shown is
    // given.
    int Gift() const { return _gift; }
    State GetState() const { return _state; }
    // The same as a press.
    void Buy();

    // A purchase that it followed is over, and the player has been told. The goods come by themselves.
    Signal<PurchaseStatus> ended;

    void OnCreated() override;

private:
    void Refresh();
    Task<> Follow();

    std::string _productId;
    int _gift = 0;
    State _state = State::Nothing;
    bool _isFollowing = false;
    Button* _button = nullptr;
};

class ComponentRegistry;
void AddPurchaseComponents(ComponentRegistry& registry);

// Success needs no window.
void ShowPurchaseResult(PurchaseStatus status);

class WindowManager;
void RegisterPurchaseWindows(WindowManager& windows);

} // namespace Purrfold
