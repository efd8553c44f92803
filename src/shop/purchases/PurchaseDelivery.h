// Brings what was paid for to the player, exactly once, whatever happens in between: check the receipt, hand
// over the goods and note the transaction, save, and only then confirm to the store. A transaction that was
// noted before only needs the end of that.
//
// It works by itself, for no window: on everything that the store sells, and again in each new place and
// whenever the connection comes back.
#pragma once

#include "framework/observe/Observable.h"
#include "shop/purchases/IAPManager.h"

#include <map>

namespace Purrfold {

enum class DeliveryOutcome {
    Delivered,
    WaitsForCamp,
    Refused, // its receipt does not hold
};

// What a purchase has brought, for the player to see.
struct PurchaseNews {
    std::string ProductId;
    StuffList Goods;
    bool WaitsForCamp = false; // at least a part of it
};

class PurchaseDelivery {
public:
    // Product ids that the camp could not deliver, told to the reports once each.
    static constexpr const char* HangingPurchasesKey = "iap_hanging_purchases";

    PurchaseDelivery();

    // Those who ask about one transaction share its outcome.
    TaskSource<DeliveryOutcome> Deliver(const PurchaseResult& bought);
    // Everything that the store holds open.
    void DeliverPending();

    Signal<const PurchaseNews&> news;

private:
    static constexpr RealSeconds SaveAgainAfter{10};
    using Outcome = TaskSource<DeliveryOutcome>;

    Task<> Work(PurchaseResult bought, Outcome outcome);
    Task<bool> HandOver(PurchaseResult bought, Outcome outcome);
    bool GiveGoods(const PurchaseResult& bought);
    Task<> ConfirmWhenSaved(PurchaseResult bought);
    Task<> EnterPlace();
    void NoteHanging(const std::string& productId, bool isHanging);

    std::map<std::string, Outcome> _running; // by transaction
    Lifetime _life;
    Connection _entering;
};

} // namespace Purrfold
