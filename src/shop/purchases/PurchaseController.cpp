#include "shop/purchases/PurchaseController.h"

namespace Purrfold {

Task<PurchaseStatus> PurchaseControllers::Buy(std::string productId) {
    const auto ended = Create(productId).Ended;
    co_return co_await ended;
}

void PurchaseControllers::RestoreAll() {
    auto& store = Service<IIAPManager>();
    for (const Product& product : store.ValidConsumables())
        if (store.GetPurchaseStatus(product.Id) == PurchaseStatus::Busy) Create(product.Id);
}

PurchaseController& PurchaseControllers::Create(const std::string& productId) {
    if (const auto found = _active.find(productId); found != _active.end()) return *found->second;
    // Known before it begins: whoever hears of it finds it.
    auto& purchase =
        *_active.emplace(productId, std::make_shared<PurchaseController>(productId)).first->second;
    underWayChanged();
    purchase._life += Service<Scheduler>().After(PurchaseController::TimeLimit, [this, &purchase] {
        End(purchase, purchase._isStarted ? PurchaseStatus::Pending : PurchaseStatus::Failed);
    });
    Start(purchase);
    return purchase;
}

void PurchaseControllers::Start(PurchaseController& purchase) {
    auto& store = Service<IIAPManager>();
    if (store.IsInitialized()) return StartInStore(purchase);
    purchase._life += store.IsInitializedChangesStream().Subscribe([this, &purchase](bool isInitialized) {
        if (isInitialized)
            StartInStore(purchase);
        else if (!Service<IOnlineService>().IsOnline())
            End(purchase, PurchaseStatus::NotConnected);
    });
    if (!store.IsBusy()) store.Initialize();
}

void PurchaseControllers::StartInStore(PurchaseController& purchase) {
    auto& store = Service<IIAPManager>();
    purchase._life +=
        store.PurchasesResultStream().Subscribe([this, &purchase](const PurchaseResult& result) {
            if (result.Bought.Id == purchase.ProductId) purchase._life += Spawn(Finish(purchase, result));
        });
    purchase._isStarted = store.GetPurchaseStatus(purchase.ProductId) == PurchaseStatus::Busy ||
                          store.BuyProduct(purchase.ProductId, "");
    if (purchase._isStarted) return;
    const bool isAlone = _active.size() <= 1;
    purchase._life += Spawn(Refuse(purchase, isAlone ? PurchaseStatus::Failed : PurchaseStatus::Busy));
}

// A frame later, so that whoever asked can listen.
Task<> PurchaseControllers::Refuse(PurchaseController& purchase, PurchaseStatus status) {
    co_await NextFrame();
    End(purchase, Service<IOnlineService>().IsOnline() ? status : PurchaseStatus::NotConnected);
}

Task<> PurchaseControllers::Finish(PurchaseController& purchase, PurchaseResult result) {
    if (result.Status == PurchaseStatus::Success) {
        const auto delivery = Service<PurchaseDelivery>().Deliver(result);
        if (co_await delivery == DeliveryOutcome::Refused) result.Status = PurchaseStatus::Failed;
    }
    End(purchase, result.Status);
}

void PurchaseControllers::End(PurchaseController& purchase, PurchaseStatus status) {
    if (!purchase.Ended.Complete(status)) return;
    // It lives to the end of the frame: what called this may be its own.
    const auto kept = _active.extract(purchase.ProductId).mapped();
    Service<Scheduler>().EndOfFrame([kept] {}).Release();
    underWayChanged();
}

} // namespace Purrfold
