// Buying for real money, as everybody below the shop sees it. Nothing can be bought until the shop binds its
// own.
//
// The goods come by themselves, exactly once, whether or not the buyer still waits for the answer.
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Task.h"

#include <string>
#include <string_view>

namespace Purrfold {

enum class PurchaseStatus {
    Undefined = 0,
    Success = 1,
    Pending = 2, // the store has not decided yet; what was paid for comes later
    Failed = 3,
    Canceled = 4,
    NotConnected = 5,
    Busy = 6, // with another purchase
};

class Purchases {
public:
    virtual ~Purchases() = default;

    // Buys a store product with that one of its gifts, or joins the purchase of it that is already under way.
    virtual Task<PurchaseStatus> Buy(std::string /*productId*/, int /*gift*/) {
        co_return PurchaseStatus::Failed;
    }
    virtual bool IsUnderWay(std::string_view /*productId*/) const { return false; }
    virtual int CountUnderWay() const { return 0; }
    // It was begun, perhaps in an earlier run, and the store has not said the last word.
    virtual bool MayStillCome(std::string_view /*productId*/) const { return false; }
    // Paid for, and handed over when the player is at home.
    virtual bool WaitsAtHome(std::string_view /*productId*/) const { return false; }

    Signal<> underWayChanged;
    // A product's goods were handed over: bought just now, or in an earlier run.
    Signal<const std::string&> delivered;
};

} // namespace Purrfold
