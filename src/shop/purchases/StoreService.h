// The platform's store, as far as the game needs one. It keeps a bought transaction open until it is
// confirmed and offers it again after each start: nothing that was paid for can be forgotten.
#pragma once

#include "data/settings/IAPSettingsProvider.h"
#include "engine/base/Result.h"
#include "engine/base/Signal.h"
#include "engine/time/Task.h"

#include <string>
#include <vector>

namespace Purrfold {

struct StoreCatalogueEntry {
    std::string Id;
    StoreProductType Type = StoreProductType::Consumable;
    bool Enabled = true, AvailableToPurchase = true;
    std::string LocalizedPrice; // "5,99 €"
    double Price = 0;
    std::string IsoCurrencyCode;
};

struct StoreTransaction {
    std::string ProductId, TransactionId;
    std::string Receipt; // signed by the store; see Receipts.h
};

enum class StoreFailure {
    PurchasingUnavailable,
    ProductUnavailable,
    UserCancelled,
    PaymentDeclined,
    DuplicateTransaction, // it is bought already, and waits for its confirmation
};
const char* NameOf(StoreFailure failure);

class StoreService {
public:
    using Catalogue = std::vector<StoreCatalogueEntry>;

    virtual ~StoreService() = default;
    // Later it offers every open transaction once more.
    virtual Task<Result<Catalogue>> Initialize(std::vector<const IAPSettings*> products) = 0;
    // Answered by one of the signals, now, later or in another run.
    virtual void StartPurchase(const std::string& productId) = 0;
    // Begun, and neither refused nor confirmed.
    virtual bool IsUndecided(const std::string& productId) const = 0;
    virtual void Confirm(const std::string& transactionId) = 0;

    Signal<const StoreTransaction&> purchased;
    Signal<const std::string&, StoreFailure> purchaseFailed; // with the product's id
};

} // namespace Purrfold
