/*
 * Plays the part of a store on the device itself, with its payments in a JSON file. Initialize
 * prices the products for the device's language and starts an offer for each payment that is not
 * confirmed. StartPurchase runs Sell, which asks the player through _ask, writes the payment down
 * and starts Offer; Offer signs a receipt and raises purchased. Refusals go out through
 * purchaseFailed. Sell looks products up in the catalogue, so Initialize has to come first.
 */
#include "shop/purchases/LocalStore.h"

#include "data/texts/Culture.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "shop/purchases/Receipts.h"
#include "state/save/Json.h"

#include <algorithm>
#include <cmath>

namespace Purrfold {

namespace {

std::filesystem::path StoreFolder() {
    const auto folder = Service<DataFolder>() / "Store";
    std::error_code failed;
    // The error code keeps this from throwing; a folder that cannot be made shows up when its
    // files are used.
    std::filesystem::create_directories(folder, failed);
    return folder;
}
SafeFile BooksFile() {
    return SafeFile(StoreFolder() / "payments.json");
}

// How shops of a country write a price that is 0.99 in dollars.
struct Currency {
    std::string_view language, code;
    // Multiplies the table price; RoundPrice also chooses its rule by it.
    double rate;
    int decimals;
    std::string_view before, after;
};
// The first entry also serves languages that are not listed, so it must stay first.
constexpr Currency currencies[] = {
    {"en", "USD", 1, 2, "$", ""},    {"ru", "RUB", 90, 0, "", " ₽"}, {"de", "EUR", 1, 2, "", " €"},
    {"fr", "EUR", 1, 2, "", " €"},   {"es", "EUR", 1, 2, "", " €"},    {"it", "EUR", 1, 2, "", " €"},
    {"ko", "KRW", 1300, 0, "₩", ""}, {"pt", "BRL", 5, 2, "R$ ", ""},
};

// Prices end in nines, or in hundreds where the money has no small coins.
double RoundPrice(double price, const Currency& currency) {
    if (currency.rate == 1) return price;
    // Tested before the decimals, since won have none either. A table price of 4.99 gives 6487 and
    // then 6500 in won, 449.1 and then 449 in roubles, 24.95 and then 24.9 in reais.
    if (currency.rate >= 1000) return std::round(price / 100) * 100;
    return currency.decimals == 0 ? std::round(price / 10) * 10 - 1 : std::round(price) - 0.1;
}

} // namespace

const char* NameOf(StoreFailure failure) {
    switch (failure) {
    case StoreFailure::PurchasingUnavailable:
        return "PurchasingUnavailable";
    case StoreFailure::ProductUnavailable:
        return "ProductUnavailable";
    case StoreFailure::UserCancelled:
        return "UserCancelled";
    case StoreFailure::PaymentDeclined:
        return "PaymentDeclined";
    case StoreFailure::DuplicateTransaction:
        return "DuplicateTransaction";
    }
    return "";
}

StoreCatalogueEntry PriceForPlayer(const IAPSettings& product, std::string_view languageCode) {
    const auto* found = std::ranges::find(currencies, languageCode, &Currency::language);
    const Currency& currency = found == std::end(currencies) ? currencies[0] : *found;
    const double price = RoundPrice(product.PresetPrice * currency.rate, currency);
    char number[32];
    std::snprintf(number, sizeof number, "%.*f", currency.decimals, price);
    std::string text = number;
    const Culture* culture = FindCultureByCode(currency.language);
    // The number was printed with a dot: for de, 5.99 becomes 5,99 here, and the sign is added
    // below.
    std::ranges::replace(text, '.', culture ? culture->DecimalPoint : '.');
    StoreCatalogueEntry entry;
    entry.Id = product.ProductId;
    entry.Type = product.Type;
    entry.LocalizedPrice = std::string(currency.before) + text + std::string(currency.after);
    entry.Price = price;
    entry.IsoCurrencyCode = currency.code;
    return entry;
}

LocalStore::LocalStore(Asking ask)
    : _ask(std::move(ask)) {
    const SafeFile file = BooksFile();
    // No file yet means that nothing has been sold, and the books stay empty.
    if (!file.Exists()) return;
    const auto text = file.Read();
    if (text && FromJson(*text, _books)) {
        return;
    }
    LogError("[LocalStore] its books are unreadable");
    (void)file.SetAside();
}

SigningKeys LocalStore::Keys() {
    const SafeFile privateFile(StoreFolder() / "private.pem"), publicFile(StoreFolder() / "public.pem");
    const auto privateKey = privateFile.Read(), publicKey = publicFile.Read();
    if (privateKey && publicKey) {
        // Signing and checking a sample shows whether the two files still belong together; if not,
        // both are replaced.
        const std::string_view probe = "purrfold";
        const auto signature = Sign(probe, *privateKey);
        if (signature && IsSignedBy(*publicKey, probe, *signature)) return {*privateKey, *publicKey};
        LogWarning("[LocalStore] its key is damaged: it gets a new one");
    }
    SigningKeys keys = MakeSigningKeys();
    if (!privateFile.Write(keys.privateKey) || !publicFile.Write(keys.publicKey))
        LogError("[LocalStore] its key cannot be kept");
    return keys;
}

Task<Result<StoreService::Catalogue>> LocalStore::Initialize(std::vector<const IAPSettings*> products) {
    co_await Wait(delay);
    if (!isReachable) co_return Failure{"the store cannot be reached"};
    _catalogue.clear();
    for (const IAPSettings* product : products)
        _catalogue.push_back(PriceForPlayer(*product, DeviceCulture().Code));
    // Payments that are still to be decided are included, as Offer waits for their time.
    for (const Payment& payment : _books.Payments)
        if (!payment.IsConfirmed) _life += Spawn(Offer(payment.TransactionId));
    co_return _catalogue;
}

const LocalStore::Payment* LocalStore::FindOpen(std::string_view productId) const {
    const auto found = std::ranges::find_if(_books.Payments, [&](const Payment& payment) {
        // Open covers a payment still to be decided as well as one that is paid but not confirmed.
        return payment.ProductId == productId && !payment.IsConfirmed;
    });
    return found == _books.Payments.end() ? nullptr : &*found;
}

bool LocalStore::IsUndecided(const std::string& productId) const {
    // An open window counts too, because the books hear of a purchase after the player has
    // answered.
    return std::ranges::find(_asking, productId) != _asking.end() || FindOpen(productId);
}

bool LocalStore::Save() const {
    const auto saved = BooksFile().Write(ToJson(_books));
    if (!saved) LogError("[LocalStore] " + saved.Reason());
    return bool(saved);
}

void LocalStore::StartPurchase(const std::string& productId) {
    _life += Spawn(Sell(productId));
}

// Takes the id by value, because the coroutine goes on after StartPurchase has returned.
Task<> LocalStore::Sell(std::string productId) {
    co_await Wait(delay);
    const auto product = std::ranges::find(_catalogue, productId, &StoreCatalogueEntry::Id);
    if (!isReachable || product == _catalogue.end()) {
        purchaseFailed(productId,
                       isReachable ? StoreFailure::ProductUnavailable : StoreFailure::PurchasingUnavailable);
        co_return;
    }
    // A product is not sold again until its last payment is confirmed. The failure goes out first,
    // and the offer after it brings the old transaction, even one that lost contact.
    if (const Payment* open = FindOpen(productId)) {
        const std::string transactionId = open->TransactionId;
        purchaseFailed(productId, StoreFailure::DuplicateTransaction);
        _life += Spawn(Offer(transactionId));
        co_return;
    }
    if (std::ranges::find(_asking, productId) != _asking.end()) co_return; // that window's answer counts
    _asking.push_back(productId);
    const PretendAnswer answer = co_await _ask(*product);
    // Done for whatever answer came, or the next purchase of this product would end at the check
    // above.
    std::erase(_asking, productId);
    co_await Wait(delay);
    if (answer == PretendAnswer::Cancel || answer == PretendAnswer::Decline) {
        purchaseFailed(productId, answer == PretendAnswer::Cancel ? StoreFailure::UserCancelled
                                                                  : StoreFailure::PaymentDeclined);
        co_return;
    }
    Payment payment;
    // The number is kept in the books and grows, so two payments in one second differ: after
    // number 6, a sale at 1000 becomes PRETEND-1000-7.
    payment.TransactionId = "PRETEND-" + std::to_string(Service<Clocks>().Wall().UnixSeconds()) + "-" +
                            std::to_string(++_books.LastNumber);
    payment.ProductId = productId;
    payment.PaidAt =
        Service<Clocks>().Wall().UnixSeconds() + (answer == PretendAnswer::PayLater ? LaterSeconds : 0);
    _books.Payments.push_back(payment);
    if (!Save()) { // then nothing was paid
        // Nothing is awaited since the push, so the last entry is still this payment.
        _books.Payments.pop_back();
        purchaseFailed(productId, StoreFailure::PaymentDeclined);
        co_return;
    }
    if (answer != PretendAnswer::PayAndLoseContact) _life += Spawn(Offer(payment.TransactionId));
}

Task<> LocalStore::Offer(std::string transactionId) {
    // Searches anew at each use: a sale during one of the waits can make the vector move its
    // entries, and a kept iterator would dangle.
    const auto find = [&] {
        return std::ranges::find(_books.Payments, transactionId, &Payment::TransactionId);
    };
    // Looks once a second. With the clock at 1000, a PaidAt of 5000 is cut to 1060, and stays
    // there while the clock runs on.
    while (find()->PaidAt > Service<Clocks>().Wall().UnixSeconds()) {
        // By a clock that was ahead, or is set back now: nobody waits longer than from now on.
        find()->PaidAt = std::min(find()->PaidAt, Service<Clocks>().Wall().UnixSeconds() + LaterSeconds);
        co_await Wait(RealSeconds{1});
    }
    co_await NextFrame();
    const Payment payment = *find();
    // Checked after the waits, since several offers of one payment can run side by side and
    // another may have been confirmed meanwhile.
    if (payment.IsConfirmed) co_return;
    SignedPurchase purchase;
    PurchaseData data;
    data.OrderId = payment.TransactionId;
    data.ProductId = payment.ProductId;
    data.PackageName = PackageName;
    data.PurchaseTime = payment.PaidAt * 1000;
    purchase.json = ToJson(data);
    // Signed at each offer and not kept in the books, so the receipt fits the present keys even
    // after they were replaced.
    const auto signature = Sign(purchase.json, Keys().privateKey);
    if (!signature) {
        LogError("[LocalStore] " + signature.Reason());
        co_return;
    }
    purchase.signature = *signature;
    const StoreTransaction transaction{payment.ProductId, payment.TransactionId, purchase.ToReceipt()};
    purchased(transaction);
}

void LocalStore::Confirm(const std::string& transactionId) {
    const auto payment = std::ranges::find(_books.Payments, transactionId, &Payment::TransactionId);
    if (payment == _books.Payments.end()) return LogError("[LocalStore] no transaction " + transactionId);
    // The entry stays in the books, but new offers stop at it and Sell takes the product again.
    payment->IsConfirmed = true;
    Save();
}

} // namespace Purrfold
