/*
 * Follows each purchase from the wish to buy until it ends with a status. Create puts it into the
 * map and sets its time limit, Start waits for the store to be ready, StartInStore listens for
 * results and buys, and Finish has the goods delivered before End tells the status. Timer,
 * subscriptions and tasks hang on the purchase's own lifetime. Whichever path reaches End first
 * decides, and later ones change nothing.
 */
#include "shop/purchases/PurchaseController.h"

#include "shop/purchases/PurchaseGoods.h"

namespace Purrfold {

namespace {
// The player has the goods of an earlier purchase, and the store doesn't know. It would take another one for
// the same.
bool AwaitsConfirmation(const std::string& productId) {
    return Service<IIAPManager>().PendingPurchases().Find([&](const PurchaseResult& one) {
        return one.Bought.Id == productId && IsGranted(one.Bought.TransactionId);
    });
}
} // namespace

bool PurchaseControllers::WaitsAtHome(std::string_view productId) const {
    return !IsUnderWay(productId) &&
           Service<IIAPManager>().PendingPurchases().Find([&](const PurchaseResult& one) {
               return one.Bought.Id == productId && !IsGranted(one.Bought.TransactionId);
           });
}

Task<PurchaseStatus> PurchaseControllers::Buy(std::string productId, int gift) {
    // Asking again for a product that is under way joins the running attempt, and the new gift
    // number is dropped. Ended is copied because the purchase may have left the map before the
    // caller wakes.
    const auto ended = Create(productId, gift).Ended;
    co_return co_await ended;
}

void PurchaseControllers::RestoreAll() {
    auto& store = Service<IIAPManager>();
    // These are only followed: StartInStore doesn't call BuyProduct for what the store calls Busy,
    // so the default gift number 0 isn't sent.
    for (const Product& product : store.ValidConsumables())
        if (store.GetPurchaseStatus(product.Id) == PurchaseStatus::Busy) Create(product.Id);
}

PurchaseController& PurchaseControllers::Create(const std::string& productId, int gift) {
    if (const auto found = _active.find(productId); found != _active.end()) return *found->second;
    // Known before it begins: whoever hears of it finds it.
    auto& purchase =
        *_active.emplace(productId, std::make_shared<PurchaseController>(productId, gift)).first->second;
    underWayChanged();
    purchase._life += Service<Scheduler>().After(PurchaseController::TimeLimit, [this, &purchase] {
        // Once the store has taken the purchase, its answer may still come after the limit, hence
        // Pending. Before that nothing was bought, hence Failed.
        End(purchase, purchase._isStarted ? PurchaseStatus::Pending : PurchaseStatus::Failed);
    });
    Start(purchase);
    return purchase;
}

void PurchaseControllers::Start(PurchaseController& purchase) {
    auto& store = Service<IIAPManager>();
    if (store.IsInitialized()) {
        purchase._life += Spawn(StartInStore(purchase));
        return;
    }
    // Subscribed before Initialize is called, so that a quick answer isn't missed. A failed start
    // while online ends nothing: the purchase waits on, at the longest to its time limit.
    purchase._life += store.IsInitializedChangesStream().Subscribe([this, &purchase](bool isInitialized) {
        if (isInitialized)
            purchase._life += Spawn(StartInStore(purchase));
        else if (!Service<IOnlineService>().IsOnline())
            End(purchase, PurchaseStatus::NotConnected);
    });
    if (!store.IsBusy()) store.Initialize();
}

Task<> PurchaseControllers::StartInStore(PurchaseController& purchase) {
    auto& store = Service<IIAPManager>();
    while (AwaitsConfirmation(purchase.ProductId) && Service<IOnlineService>().IsOnline()) {
        Service<PurchaseDelivery>().DeliverPending();
        co_await Wait(RealSeconds{0.2});
    }
    purchase._life +=
        store.PurchasesResultStream().Subscribe([this, &purchase](const PurchaseResult& result) {
            if (result.Bought.Id == purchase.ProductId) purchase._life += Spawn(Finish(purchase, result));
        });
    purchase._isStarted = store.GetPurchaseStatus(purchase.ProductId) == PurchaseStatus::Busy ||
                          store.BuyProduct(purchase.ProductId, NoteWhatWasShown(purchase.Gift));
    if (purchase._isStarted) co_return;
    // The count includes this purchase: 1 gives Failed, 2 or more give Busy. It is taken now,
    // because Refuse waits and others may end meanwhile.
    const bool isAlone = _active.size() <= 1;
    purchase._life += Spawn(Refuse(purchase, isAlone ? PurchaseStatus::Failed : PurchaseStatus::Busy));
}

// A frame later, so that whoever asked can listen.
Task<> PurchaseControllers::Refuse(PurchaseController& purchase, PurchaseStatus status) {
    co_await NextFrame();
    const bool isOnline = co_await Service<IOnlineService>().CheckInternetConnection();
    End(purchase, isOnline ? status : PurchaseStatus::NotConnected);
}

Task<> PurchaseControllers::Finish(PurchaseController& purchase, PurchaseResult result) {
    if (result.Status == PurchaseStatus::Success) {
        auto& deliveries = Service<PurchaseDelivery>();
        // PurchaseDelivery hears the same result by itself. Deliver gives both the same outcome,
        // so the goods come once.
        const auto delivery = deliveries.Deliver(result);
        const DeliveryOutcome outcome = co_await delivery;
        if (outcome == DeliveryOutcome::Refused) result.Status = PurchaseStatus::Failed;
        if (outcome == DeliveryOutcome::WaitsForCamp) deliveries.news({purchase.ProductId, {}, true});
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
