/*
 * Takes paid transactions through receipt check, goods, saving and confirmation. Results from the
 * store, a loaded scene and a returning connection all lead to Deliver, which starts one Work for
 * a transaction and lets later callers share its outcome. Work runs HandOver and, if the player
 * has the goods, ConfirmWhenSaved. The outcome is told as soon as the goods are given, before the
 * disk has them. A transaction that isn't confirmed stays open in the store and is tried again by
 * DeliverPending.
 */
#include "shop/purchases/PurchaseDelivery.h"

#include "board/World.h"
#include "data/formats/Cell.h"
#include "engine/files/Preferences.h"
#include "engine/scene/Stage.h"
#include "online/IOnlineService.h"
#include "shop/purchases/PurchaseGoods.h"
#include "shop/purchases/Receipts.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
bool IsOnSale(const std::string& productId) {
    const auto& store = Service<IIAPManager>();
    const auto& products = store.ValidConsumables();
    return std::ranges::find(products, productId, &Product::Id) != products.end() ||
           store.GetSubscription(productId);
}
} // namespace

PurchaseDelivery::PurchaseDelivery() {
    auto& store = Service<IIAPManager>();
    _life += store.PurchasesResultStream().Subscribe([this](const PurchaseResult& result) {
        if (result.Status == PurchaseStatus::Success) (void)Deliver(result);
    });
    _life += Service<Stage>().sceneLoaded.Connect([this] { _entering = Spawn(EnterPlace()); });
    _life += Service<IOnlineService>().IsOnlineChangesStream().Subscribe([this](bool isOnline) {
        if (isOnline) DeliverPending();
    });
}

Task<> PurchaseDelivery::EnterPlace() {
    // Without a loaded save HandOver gives up at once, and on a board that hasn't started the
    // goods for the camp would have to wait.
    const auto isReady = [] {
        const World* world = World::Find();
        return PlayerPersistence::Instance().IsLoaded() &&
               (Service<Location>().IsMap() || (world && world->IsStarted()));
    };
    while (!isReady())
        co_await NextFrame();
    Player().CheckSubscriptions();
    DeliverPending();
}

void PurchaseDelivery::DeliverPending() {
    // The loop walks over its own copy, so the store's list may change while deliveries run.
    const auto pending = Service<IIAPManager>().PendingPurchases().Items();
    for (const PurchaseResult& bought : pending)
        (void)Deliver(bought);
}

TaskSource<DeliveryOutcome> PurchaseDelivery::Deliver(const PurchaseResult& bought) {
    // The entry is the lock: while it exists, a second call for the transaction only gets its
    // outcome. The copy is needed because Work erases the entry at its end.
    const auto [entry, isNew] = _running.try_emplace(bought.Bought.TransactionId);
    const Outcome outcome = entry->second;
    if (isNew) _life += Spawn(Work(bought, outcome));
    return outcome;
}

Task<> PurchaseDelivery::Work(PurchaseResult bought, Outcome outcome) {
    try {
        auto handingOver = HandOver(bought, outcome);
        if (co_await handingOver) {
            auto confirming = ConfirmWhenSaved(bought);
            co_await confirming;
        }
    } catch (const std::exception& error) {
        LogError("[PurchaseDelivery] " + bought.Bought.TransactionId + ": " + error.what());
    }
    outcome.Complete(DeliveryOutcome::WaitsForCamp); // unless it is known already
    // Comes last, so that calls made while the saving is still being retried join this run. After
    // it a new call starts afresh, and IsGranted keeps the goods from being given twice.
    _running.erase(bought.Bought.TransactionId);
}

// Whether the player has everything now. If not, the next place tries again.
Task<bool> PurchaseDelivery::HandOver(PurchaseResult bought, Outcome outcome) {
    // Both refer to the coroutine's own copy of the purchase, so they stay valid across the wait
    // for the verifier.
    const std::string &transactionId = bought.Bought.TransactionId, &productId = bought.Bought.Id;
    if (!PlayerPersistence::Instance().IsLoaded()) co_return false;
    // The goods came earlier and only the confirmation is missing: true leads straight to saving
    // and Consume, without a new receipt check.
    if (IsGranted(transactionId)) {
        outcome.Complete(DeliveryOutcome::Delivered);
        co_return true;
    }
    if (!IsOnSale(productId)) {
        LogError("Trying to restore " + productId + " which is no longer a valid product.");
        co_return false;
    }
    Service<IGameLogging>().BuyVerificationAttempt(productId, transactionId);
    const StoreTransaction transaction{productId, transactionId, bought.Receipt};
    const Result<Done> verified = co_await Service<ReceiptVerifier>().Verify(transaction);
    // A refused transaction isn't confirmed either, so it stays open and is checked again at the
    // next try.
    if (!verified) {
        LogError("[PurchaseDelivery] " + transactionId + " is refused: " + verified.Reason());
        outcome.Complete(DeliveryOutcome::Refused);
        co_return false;
    }
    const bool isGranted = GiveGoods(bought);
    outcome.Complete(isGranted ? DeliveryOutcome::Delivered : DeliveryOutcome::WaitsForCamp);
    co_return isGranted;
}

bool PurchaseDelivery::GiveGoods(const PurchaseResult& bought) {
    const std::string& productId = bought.Bought.Id;
    const bool isCamp = Service<Location>().IsCamp();
    const Grant grant = GrantPurchase(bought);
    if (grant.outcome == GrantOutcome::Unknown && isCamp)
        LogError("Can't restore purchase " + productId + " (not implemented product type).");
    // Only the camp can say that a product hangs, since other places may just not hand it out.
    // Unknown in the camp puts it on the list, Granted there takes it off.
    const bool isGranted = grant.outcome == GrantOutcome::Granted;
    // One that waits while the camp still opens hangs on nothing.
    if (isCamp && grant.outcome != GrantOutcome::WaitsForCamp) NoteHanging(productId, !isGranted);
    if (!isGranted) return false;
    Service<ProgressSaver>().CountAsPlay();
    Service<Purchases>().delivered(productId);
    news({productId, grant.goods, grant.isPartForCamp});
    return true;
}

Task<> PurchaseDelivery::ConfirmWhenSaved(PurchaseResult bought) {
    // While the disk takes nothing the store keeps the transaction open.
    const std::string reason = "Apply purchase product " + bought.Bought.Id + ".";
    // Saving must come before Consume. If the game stops before the save, goods and entry are both
    // missing and the open transaction brings them again; if it stops after it, the saved entry
    // leaves only the confirmation to do.
    for (bool isSaved = false; !isSaved;) {
        auto saving = Service<ProgressSaver>().SaveToDisk(reason);
        isSaved = co_await saving;
        if (!isSaved) co_await Wait(SaveAgainAfter);
    }
    // Another state was loaded meanwhile, and does not know of it: the next place gives it again.
    if (!IsGranted(bought.Bought.TransactionId)) co_return;
    // Offline it stays open, too, and is confirmed when the connection is back.
    Service<IIAPManager>().Consume(bought.Bought.TransactionId);
}

void PurchaseDelivery::NoteHanging(const std::string& productId, bool isHanging) {
    auto& preferences = Service<Preferences>();
    const std::string before = preferences.GetText(HangingPurchasesKey);
    std::vector<std::string> hanging;
    for (const std::string_view one : Split(before, ','))
        if (!one.empty()) hanging.emplace_back(one);
    const auto known = std::ranges::find(hanging, productId);
    // Nothing changes, so nothing is written or reported. This keeps the ids unique and the report
    // to one for as long as the product stays listed.
    if (isHanging == (known != hanging.end())) return;
    if (isHanging) {
        hanging.push_back(productId);
        for (const IAPSettings* preset : Service<IIAPSettingsProvider>().GetSettings(false))
            if (preset->ProductId == productId) Service<IGameLogging>().PurchaseNotRestored(*preset);
    } else {
        hanging.erase(known);
    }
    // The last id takes the whole key with it. Otherwise the ids are joined again with commas:
    // "a,b" without "a" becomes "b".
    if (hanging.empty()) return preferences.Remove(HangingPurchasesKey);
    std::string text;
    for (const std::string& one : hanging)
        text += (text.empty() ? "" : ",") + one;
    preferences.Set(HangingPurchasesKey, text);
}

} // namespace Purrfold
