/*
 * Reads and checks signed receipts. A receipt is JSON inside JSON: the envelope's Payload holds a
 * text with the signed json and its signature, and that json holds the purchase data. CheckReceipt
 * opens these layers in turn and compares the innermost with the transaction; ReceiptVerifier does
 * so with the key that StoreKey chose.
 */
#include "shop/purchases/Receipts.h"

#include "engine/files/SafeFile.h"
#include "engine/files/Signatures.h"
#include "shop/purchases/LocalStore.h"
#include "state/save/Json.h"

#include <cstdlib>

namespace Purrfold {

namespace {

// The outermost layer of a receipt.
struct ReceiptEnvelope {
    std::string Payload;
    template <class Archive> void Fields(Archive& a) { a("Payload", Payload); }
};

} // namespace

Result<SignedPurchase> SignedPurchase::Parse(std::string_view receipt) {
    ReceiptEnvelope envelope;
    SignedPurchase purchase;
    if (const auto read = FromJson(receipt, envelope); !read) return Failure{read.Reason()};
    if (const auto read = FromJson(envelope.Payload, purchase); !read) return Failure{read.Reason()};
    return purchase;
}

std::string SignedPurchase::ToReceipt() const {
    return ToJson(ReceiptEnvelope{ToJson(*this)});
}

StoreKey::StoreKey() {
    const char* file = std::getenv("PURRFOLD_STORE_KEY");
    if (!file || !*file) {
        PublicKey = LocalStore::Keys().publicKey;
    } else if (const auto key = SafeFile(file).Read()) {
        PublicKey = *key;
    } else {
        // A named file that can't be read is not replaced by the key of the store inside the game;
        // PublicKey is left unset.
        LogError("[StoreKey] no receipt can be checked: " + key.Reason());
    }
}

Result<Done> CheckReceipt(const StoreTransaction& transaction, std::string_view publicKey) {
    const auto signedPurchase = SignedPurchase::Parse(transaction.Receipt);
    if (!signedPurchase) return Failure{"the receipt is unreadable: " + signedPurchase.Reason()};
    // The signature covers the json text exactly as it came, so it is checked on that text before
    // the fields are read. Text written anew from the fields might differ.
    if (!IsSignedBy(publicKey, signedPurchase->json, signedPurchase->signature))
        return Failure{"the store did not sign this receipt"};
    PurchaseData data;
    if (const auto read = FromJson(signedPurchase->json, data); !read) return Failure{read.Reason()};
    // The signature alone says only that the store sold something. All three must match, or a
    // receipt for one product or order would also pay for another.
    if (data.PackageName != PackageName || data.ProductId != transaction.ProductId ||
        data.OrderId != transaction.TransactionId)
        return Failure{"the receipt is for another purchase"};
    return Done{};
}

Task<Result<Done>> ReceiptVerifier::Verify(StoreTransaction transaction) {
    co_return CheckReceipt(transaction, Service<StoreKey>().PublicKey);
}

} // namespace Purrfold
