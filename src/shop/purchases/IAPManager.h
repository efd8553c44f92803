// The game's one client of the store: starts purchases, and holds what the store has sold until it is
// consumed.
//
// A journal of started purchases tells a purchase that is under way from one that nobody waits for. Nothing
// is lost with it: whatever the store offers is taken.
#pragma once

#include "data/settings/StoreProducts.h"
#include "framework/observe/EntityList.h"
#include "framework/observe/Observable.h"
#include "online/RemoteAPIServiceBase.h"
#include "shop/purchases/StoreService.h"
#include "state/outside/Purchases.h"

#include <optional>

namespace Purrfold {

struct Product {
    std::string Id, TransactionId;
    StoreProductType ProductType = StoreProductType::Consumable;
    bool Enabled = true;
    std::string LocalizedPrice;
    double Price = 0;
    std::string IsoCurrencyCode;
};

struct PurchaseResult {
    Product Bought;
    std::string Payload;
    PurchaseStatus Status = PurchaseStatus::Undefined;
    std::string Receipt; // of a success

    bool operator==(const PurchaseResult& other) const {
        return Bought.TransactionId == other.Bought.TransactionId && Bought.Id == other.Bought.Id;
    }
};

struct PurchasesInProcess {
    struct Record {
        std::string ProductId, Payload;
        std::int64_t Timestamp = 0; // server seconds
        std::string TransactionId;  // empty until the store has answered

        template <class Archive> void Fields(Archive& a) {
            a("ProductId", ProductId);
            a("Payload", Payload);
            a("Timestamp", Timestamp);
            a("TransactionId", TransactionId);
        }
    };
    std::vector<Record> Purchases; // one for each product at most
    template <class Archive> void Fields(Archive& a) { a("Purchases", Purchases); }
};

class IIAPManager {
public:
    virtual ~IIAPManager() = default;
    virtual void Initialize() = 0; // again, when it has failed
    virtual bool IsInitialized() const = 0;
    virtual bool IsBusy() const = 0; // initialising
    virtual const std::vector<Product>& ValidConsumables() const = 0;
    virtual const std::vector<Product>& ValidSubscriptions() const = 0;
    // True when a purchase of this product is under way now, perhaps since before.
    virtual bool BuyProduct(const std::string& productId, const std::string& payload) = 0;
    virtual PurchaseStatus GetPurchaseStatus(std::string_view productId) const = 0;
    // Begun, and neither refused nor confirmed.
    virtual bool IsOpen(std::string_view productId) const = 0;
    // Tells the store that the player has the goods. Call it when they are on the disk.
    virtual bool Consume(const std::string& transactionId) = 0;
    virtual const Product* GetSubscription(std::string_view productId) const = 0;
    virtual bool RestorePurchases() = 0; // the store offers everything by itself
    virtual const EntityList<PurchaseResult>& PendingPurchases() const = 0;
    virtual IObservable<bool>& IsInitializedChangesStream() = 0;
    virtual IObservable<PurchaseResult>& PurchasesResultStream() = 0;
    virtual IObservable<bool>& PurchasesRestoreResultStream() = 0;
};

class IAPManager final : public IIAPManager, public StoreProducts, private RemoteAPIServiceBase {
public:
    static constexpr const char* PurchaseInProcessKey = "purchase_in_process";
    static constexpr std::int64_t OutdatedPurchaseTimeSec = 180;

    explicit IAPManager(std::unique_ptr<StoreService> store);

    void Initialize() override;
    bool IsInitialized() const override { return _isInitialized.value_or(false); }
    bool IsBusy() const override { return _isBusy; }
    const std::vector<Product>& ValidConsumables() const override { return _consumables; }
    const std::vector<Product>& ValidSubscriptions() const override { return _subscriptions; }
    bool BuyProduct(const std::string& productId, const std::string& payload) override;
    PurchaseStatus GetPurchaseStatus(std::string_view productId) const override;
    bool IsOpen(std::string_view productId) const override;
    bool Consume(const std::string& transactionId) override;
    const Product* GetSubscription(std::string_view productId) const override;
    bool RestorePurchases() override { return true; }
    const EntityList<PurchaseResult>& PendingPurchases() const override { return _pending; }
    IObservable<bool>& IsInitializedChangesStream() override { return _initializedChanges; }
    IObservable<PurchaseResult>& PurchasesResultStream() override { return _results; }
    IObservable<bool>& PurchasesRestoreResultStream() override { return _restoreResults; }

    // For prices.
    const StoreProduct* Find(std::string_view productId) const override;

private:
    using Record = PurchasesInProcess::Record;

    Task<> Connect();
    void TakeCatalogue(const StoreService::Catalogue& catalogue);
    void SetInitialized(bool initialized);
    void LoadJournal();
    void SaveJournal() const;
    void ForgetUnknownPurchases();
    Record* FindRecord(std::string_view productId);
    static bool IsRecent(const Record& record);
    static bool IsUnderWay(const Record& record) { return record.TransactionId.empty() && IsRecent(record); }
    void RemoveRecord(std::string_view productId);
    void OnPurchased(const StoreTransaction& transaction);
    void OnFailed(const std::string& productId, StoreFailure failure);
    Product ProductOf(const std::string& productId, const std::string& transactionId) const;
    const PurchaseResult* FindPending(std::string_view productId) const;
    static void Track(const Product& product, const std::string& receipt);

    std::unique_ptr<StoreService> _store;
    std::optional<bool> _isInitialized;
    bool _isBusy = false;
    std::vector<Product> _consumables, _subscriptions;
    std::vector<StoreProduct> _prices;
    EntityList<PurchaseResult> _pending;
    std::optional<PurchasesInProcess> _journal;
    ObservableImpl<bool> _initializedChanges, _restoreResults;
    ObservableImpl<PurchaseResult> _results;
    Lifetime _life;
};

} // namespace Purrfold
