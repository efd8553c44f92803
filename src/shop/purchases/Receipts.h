// What the store says about a payment, signed. Only a receipt that holds is worth goods.
#pragma once

#include "engine/time/Task.h"
#include "shop/purchases/StoreService.h"

namespace Purrfold {

struct PurchaseData {
    std::string OrderId, ProductId, PackageName;
    std::int64_t PurchaseTime = 0; // Unix milliseconds

    template <class Archive> void Fields(Archive& a) {
        a("orderId", OrderId);
        a("packageName", PackageName);
        a("productId", ProductId);
        a("purchaseTime", PurchaseTime);
    }
};

// The signed text and its signature, as a receipt carries them.
struct SignedPurchase {
    std::string json, signature;

    template <class Archive> void Fields(Archive& a) {
        a("json", json);
        a("signature", signature);
    }
    static Result<SignedPurchase> Parse(std::string_view receipt);
    std::string ToReceipt() const;
};

inline constexpr const char* PackageName = "purrfold";

// $PURRFOLD_STORE_KEY names a file with the store's public key; without it the key of the store inside the
// game.
struct StoreKey {
    StoreKey();
    std::string PublicKey;
};

// On the device, against the public key. A server of our own could take its place.
class ReceiptVerifier {
public:
    virtual ~ReceiptVerifier() = default;
    virtual Task<Result<Done>> Verify(StoreTransaction transaction);
};

// Whether this key's owner sold exactly this product in exactly this transaction.
Result<Done> CheckReceipt(const StoreTransaction& transaction, std::string_view publicKey);

} // namespace Purrfold
