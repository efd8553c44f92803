// One attempt to buy one product, followed until the store has answered and the goods are there, or until it
// has taken too long.
#pragma once

#include "online/IOnlineService.h"
#include "shop/purchases/PurchaseDelivery.h"

#include <map>
#include <memory>

namespace Purrfold {

class PurchaseController {
public:
    // Of play. A little more than the store client counts a purchase as under way.
    static constexpr GameSeconds TimeLimit{180.5};

    PurchaseController(std::string productId, int gift)
        : ProductId(std::move(productId))
        , Gift(gift) {}

    const std::string ProductId;
    const int Gift; // which of the product's gifts was shown
    const TaskSource<PurchaseStatus> Ended;

private:
    friend class PurchaseControllers;
    bool _isStarted = false; // in the store
    Lifetime _life;
};

// All purchases under way, at most one for each product.
class PurchaseControllers final : public Purchases {
public:
    Task<PurchaseStatus> Buy(std::string productId, int gift) override;
    bool IsUnderWay(std::string_view productId) const override { return _active.contains(productId); }
    int CountUnderWay() const override { return int(_active.size()); }
    bool MayStillCome(std::string_view productId) const override {
        return IsUnderWay(productId) || Service<IIAPManager>().IsOpen(productId);
    }
    bool WaitsAtHome(std::string_view productId) const override;
    // Follows purchases that an earlier run has begun.
    void RestoreAll();

private:
    PurchaseController& Create(const std::string& productId, int gift = 0);
    void Start(PurchaseController& purchase);
    Task<> StartInStore(PurchaseController& purchase);
    Task<> Refuse(PurchaseController& purchase, PurchaseStatus status);
    Task<> Finish(PurchaseController& purchase, PurchaseResult result);
    void End(PurchaseController& purchase, PurchaseStatus status);

    std::map<std::string, std::shared_ptr<PurchaseController>, std::less<>> _active;
};

} // namespace Purrfold
