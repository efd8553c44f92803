/*
 * Buys from the store and remembers each purchase until the player has the goods. Connect fills
 * the product lists; BuyProduct then writes a journal record and hands over to the store, whose
 * signals come back to OnPurchased and OnFailed. A sold purchase waits in _pending, and its record
 * in the journal, until Consume confirms it to the store. A record with no TransactionId and a
 * recent timestamp is under way, and one such record holds up other purchases. BuyProduct starts
 * nothing and Consume confirms nothing until the catalogue has come, but status may be asked
 * earlier.
 */
#include "shop/purchases/IAPManager.h"

#include "engine/files/Preferences.h"
#include "online/IOnlineService.h"
#include "shop/purchases/Receipts.h"
#include "state/Clock.h"
#include "state/outside/PurchaseTracker.h"
#include "state/outside/Reporting.h"
#include "state/save/Json.h"

#include <algorithm>
#include <cstdlib>

namespace Purrfold {

namespace {

// The pointer leads into the container, so it holds until that list changes; null means no such
// id.
template <class Products> auto FindProduct(const Products& products, std::string_view id) {
    const auto found = std::ranges::find_if(products, [&](const auto& product) { return product.Id == id; });
    return found == products.end() ? nullptr : &*found;
}

} // namespace

IAPManager::IAPManager(std::unique_ptr<StoreService> store)
    : _store(std::move(store)) {
    // Connected before Initialize, so that an offer made while the store is still connecting finds
    // its listener.
    _life += _store->purchased.Connect([this](const StoreTransaction& bought) { OnPurchased(bought); });
    _life += _store->purchaseFailed.Connect(
        [this](const std::string& productId, StoreFailure failure) { OnFailed(productId, failure); });
}

// ---- Start

void IAPManager::Initialize() {
    if (IsInitialized() || _isBusy) return LogError("-- IAPManager: Trying initialize IAPManager twice.");
    LoadJournal();
    // Back to neither true nor false: after a failed attempt it is false, and SetInitialized would
    // keep quiet about a second failure.
    _isInitialized.reset();
    _isBusy = true;
    _life += Spawn(Connect());
}

Task<> IAPManager::Connect() {
    std::string failure;
    try {
        const bool isOnline = co_await Service<IOnlineService>().CheckInternetConnection();
        co_await NextFrame();
        if (isOnline) {
            auto connecting = _store->Initialize(Service<IIAPSettingsProvider>().GetSettings(false));
            const auto catalogue = co_await connecting;
            if (catalogue) {
                LogInfo("-- IAPManager: Service initialization complete.");
                TakeCatalogue(*catalogue);
                // Comes before listeners hear of the start: a recent record from an earlier run
                // could otherwise hold up the first purchase.
                ForgetUnknownPurchases();
                // Cleared first, because a listener may buy straight away, and BuyProduct starts
                // nothing while this is set.
                _isBusy = false;
                SetInitialized(true);
                co_return;
            }
            failure = catalogue.Reason();
        } else {
            LogInfo("-- IAPManager Internet unavailable.");
            failure = NameOf(StoreFailure::PurchasingUnavailable);
        }
    } catch (const std::exception& error) {
        LogError(std::string("-- IAPManager initialization failed with error: ") + error.what());
    }
    // Empty after an exception, which has been logged already.
    if (!failure.empty()) LogWarning("-- IAPManager " + failure);
    _isBusy = false;
    SetInitialized(false);
}

// Appends without clearing, which relies on one run: after a success Initialize refuses another
// start.
void IAPManager::TakeCatalogue(const StoreService::Catalogue& catalogue) {
    for (const StoreCatalogueEntry& entry : catalogue) {
        // What is skipped here gets no price either: Find returns null for it.
        if (!entry.Enabled || !entry.AvailableToPurchase) continue;
        const Product product{entry.Id,
                              "",
                              entry.Type,
                              entry.Enabled,
                              entry.LocalizedPrice,
                              entry.Price,
                              entry.IsoCurrencyCode};
        (entry.Type == StoreProductType::Subscription ? _subscriptions : _consumables).push_back(product);
        _prices.push_back({entry.Id, entry.LocalizedPrice});
    }
}

// An unset value equals neither true nor false, so the first answer of each attempt is published.
// True also completes the stream, while false leaves it open for the next attempt.
void IAPManager::SetInitialized(bool initialized) {
    if (_isInitialized == initialized) return;
    _isInitialized = initialized;
    _initializedChanges.OnNext(initialized);
    if (initialized) _initializedChanges.OnCompleted();
}

const StoreProduct* IAPManager::Find(std::string_view productId) const {
    return FindProduct(_prices, productId);
}
const Product* IAPManager::GetSubscription(std::string_view productId) const {
    return FindProduct(_subscriptions, productId);
}

// ---- The journal

void IAPManager::LoadJournal() {
    if (_journal) return;
    _journal.emplace();
    const std::string text = Service<Preferences>().GetText(PurchaseInProcessKey);
    if (text.empty()) return;
    if (const auto read = FromJson(text, *_journal); !read) {
        LogWarning("-- IAPManager the journal is unreadable: " + read.Reason());
        // A failed read may have filled in some records, so the journal starts again empty.
        _journal.emplace();
    }
}

// The journal must be loaded before this, as it is dereferenced without a check.
void IAPManager::SaveJournal() const {
    auto& preferences = Service<Preferences>();
    preferences.Set(PurchaseInProcessKey, ToJson(*_journal));
    preferences.Flush();
}

// An earlier run ended before the player paid, or before it could note the confirmation: nobody will ever
// answer.
void IAPManager::ForgetUnknownPurchases() {
    // A record stays while the store still has an answer to give for its product, so that
    // OnPurchased can find its payload.
    const auto isForgotten = [this](const Record& record) { return !_store->IsUndecided(record.ProductId); };
    if (std::erase_if(_journal->Purchases, isForgotten) > 0) SaveJournal();
}

// Asked for before the store is reached, too: an earlier run may have begun it.
IAPManager::Record* IAPManager::FindRecord(std::string_view productId) {
    // The pointer leads into the journal's vector: adding or removing a record makes it invalid.
    LoadJournal();
    const auto found = std::ranges::find(_journal->Purchases, productId, &Record::ProductId);
    return found == _journal->Purchases.end() ? nullptr : &*found;
}

void IAPManager::RemoveRecord(std::string_view productId) {
    std::erase_if(_journal->Purchases, [&](const Record& record) { return record.ProductId == productId; });
    SaveJournal();
}

// By a clock that was set back, too: one from far in the future blocks nothing.
bool IAPManager::IsRecent(const Record& record) {
    // A record of 1000 is recent at 1179 and outdated at 1180; one of 5000 is outdated at 1000 as
    // well.
    return std::abs(NowSeconds() - record.Timestamp) < OutdatedPurchaseTimeSec;
}

// ---- Buying

bool IAPManager::BuyProduct(const std::string& productId, const std::string& payload) {
    const auto isUnderWay = [](const Record& record) { return IsUnderWay(record); };
    // One purchase at a time, whatever the product. If A was started at 1000, then at 1100 a call
    // for A returns true without a second payment, and one for B returns false. At 1180 B may
    // start, even if A has had no answer.
    const bool isFree = !_journal || std::ranges::none_of(_journal->Purchases, isUnderWay);
    if (_isBusy || !isFree) {
        const Record* own = FindRecord(productId);
        return own && IsUnderWay(*own);
    }
    if (!IsInitialized() || !CheckConnectionInternal()) return false;
    // An outdated or answered record of this product gives way, which keeps one record for each
    // product.
    std::erase_if(_journal->Purchases, [&](const Record& record) { return record.ProductId == productId; });
    _journal->Purchases.push_back({productId, payload, NowSeconds(), ""});
    // Written before the store is asked, so that a payment which outlives the game still finds its
    // payload.
    SaveJournal();
    _store->StartPurchase(productId);
    return true;
}

PurchaseStatus IAPManager::GetPurchaseStatus(std::string_view productId) const {
    // Asked first: the record of a pending purchase has its TransactionId by now, so it would no
    // longer count as under way.
    if (FindPending(productId)) return PurchaseStatus::Success;
    // FindRecord may have to load the journal, hence the cast in a const method.
    const Record* record = const_cast<IAPManager*>(this)->FindRecord(productId);
    return record && IsUnderWay(*record) ? PurchaseStatus::Busy : PurchaseStatus::Undefined;
}

bool IAPManager::IsOpen(std::string_view productId) const {
    // Wider than GetPurchaseStatus: a record counts here at any age, and also when it is answered
    // but the store has yet to offer it again in this run.
    return FindPending(productId) || const_cast<IAPManager*>(this)->FindRecord(productId);
}

const PurchaseResult* IAPManager::FindPending(std::string_view productId) const {
    return _pending.Find([&](const PurchaseResult& result) { return result.Bought.Id == productId; });
}

bool IAPManager::Consume(const std::string& transactionId) {
    const PurchaseResult* found = _pending.Find(
        [&](const PurchaseResult& result) { return result.Bought.TransactionId == transactionId; });
    // A refusal changes nothing, so the call can be repeated later.
    if (!IsInitialized() || !found || !CheckConnectionInternal()) return false;
    // A copy, because Remove takes away the entry that found points to.
    const PurchaseResult result = *found;
    _pending.Remove(result);
    _store->Confirm(transactionId);
    // The same product may be on sale again already, with a record of its own.
    const Record* record = FindRecord(result.Bought.Id);
    if (record && record->TransactionId == transactionId) RemoveRecord(result.Bought.Id);
    return true;
}

// ---- The store's answers

Product IAPManager::ProductOf(const std::string& productId, const std::string& transactionId) const {
    const Product* known = FindProduct(_consumables, productId);
    if (!known) known = GetSubscription(productId);
    // A product outside both lists still gets its ids, with a price of 0, so that its purchase can
    // be held and consumed.
    Product product = known ? *known : Product();
    product.Id = productId;
    product.TransactionId = transactionId;
    return product;
}

void IAPManager::OnPurchased(const StoreTransaction& transaction) {
    LogInfo("-- IAPManager Purchase success: " + transaction.ProductId);
    PurchaseResult result;
    result.Bought = ProductOf(transaction.ProductId, transaction.TransactionId);
    result.Status = PurchaseStatus::Success;
    result.Receipt = transaction.Receipt;
    // Equal means the same transaction of the same product, which the store may offer again before
    // it is consumed.
    if (_pending.Contains(result)) return;
    Record* record = FindRecord(transaction.ProductId);
    // After a restart the store offers it again, and the tracker knows of it.
    if (!record || record->TransactionId != transaction.TransactionId)
        Track(result.Bought, transaction.Receipt);
    if (record) {
        result.Payload = record->Payload;
        // From here the record is no longer under way, so other products can be bought before this
        // one is consumed.
        record->TransactionId = transaction.TransactionId;
        SaveJournal();
    }
    // Held before it is announced, so that a listener finds it pending and can consume it.
    _pending.Add(result);
    // Nobody who listens runs inside the store's call.
    _life += Service<Scheduler>().NextFrame([this, result] { _results.OnNext(result); });
}

void IAPManager::Track(const Product& product, const std::string& receipt) {
    const auto purchase = SignedPurchase::Parse(receipt);
    if (!purchase) return; // the delivery refuses it
    char micros[32];
    // Millionths of the currency unit: a price of 4.99 becomes 4990000.00.
    std::snprintf(micros, sizeof micros, "%.2f", product.Price * 1'000'000);
    SetUserProperty("currency", product.IsoCurrencyCode);
    Service<PurchaseTracker>().PurchaseMade(
        {micros, product.IsoCurrencyCode, purchase->json, purchase->signature});
}

void IAPManager::OnFailed(const std::string& productId, StoreFailure failure) {
    LogInfo("-- IAPManager Purchase failed: " + productId + "\nWith Error: " + NameOf(failure));
    Record* record = FindRecord(productId);
    if (!record) return LogError("-- IAPManager Purchase product with Id " + productId + " was skipped.");
    PurchaseResult result;
    result.Bought = ProductOf(productId, "");
    result.Payload = record->Payload;
    if (failure == StoreFailure::DuplicateTransaction) {
        // It was bought before, and the store offers it by itself.
        const PurchaseResult* pending = FindPending(productId);
        // Nothing is published yet: the record stays, and OnPurchased answers when the store's
        // offer arrives.
        if (!pending) return;
        result = *pending;
        // Answered: other purchases need not wait for it.
        record->TransactionId = pending->Bought.TransactionId;
        record->Payload = pending->Payload;
        SaveJournal();
    } else {
        result.Status =
            failure == StoreFailure::UserCancelled ? PurchaseStatus::Canceled : PurchaseStatus::Failed;
        Service<IGameLogging>().BuyFail(NameOf(failure), productId);
        // Removed before the result goes out, so that a listener may try again at once.
        RemoveRecord(productId);
    }
    _results.OnNext(result);
}

} // namespace Purrfold
