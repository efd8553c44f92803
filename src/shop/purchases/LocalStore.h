// The store for players without one: nobody pays anything, but all the rest is as it would be. It asks the
// player, signs receipts, and keeps its transactions and its own key in "Store" in the data folder.
//
// Tests answer for the player, and make it late or unreachable.
#pragma once

#include "engine/files/Signatures.h"
#include "shop/purchases/StoreService.h"

#include <functional>

namespace Purrfold {

enum class PretendAnswer {
    Pay,
    Cancel,
    Decline,           // by the bank
    PayLater,          // decided after a minute, whether or not the game still runs
    PayAndLoseContact, // paid, but the game hears of it at its next start only
};

class LocalStore final : public StoreService {
public:
    static constexpr std::int64_t LaterSeconds = 60;

    using Asking = std::function<Task<PretendAnswer>(StoreCatalogueEntry product)>;
    explicit LocalStore(Asking ask);
    // Made at the first need.
    static SigningKeys Keys();

    // Each answer comes so late.
    RealSeconds delay;
    bool isReachable = true;

    Task<Result<Catalogue>> Initialize(std::vector<const IAPSettings*> products) override;
    void StartPurchase(const std::string& productId) override;
    bool IsUndecided(const std::string& productId) const override;
    void Confirm(const std::string& transactionId) override;

    // Everything that was ever paid here.
    struct Payment {
        std::string TransactionId, ProductId;
        std::int64_t PaidAt = 0; // device seconds; to come for one that is still undecided
        bool IsConfirmed = false;

        template <class Archive> void Fields(Archive& a) {
            a("TransactionId", TransactionId);
            a("ProductId", ProductId);
            a("PaidAt", PaidAt);
            a("IsConfirmed", IsConfirmed);
        }
    };
    const std::vector<Payment>& Payments() const { return _books.Payments; }

private:
    struct Books {
        std::vector<Payment> Payments;
        std::int64_t LastNumber = 0;
        template <class Archive> void Fields(Archive& a) {
            a("Payments", Payments);
            a("LastNumber", LastNumber);
        }
    };

    Task<> Sell(std::string productId);
    Task<> Offer(std::string transactionId);
    bool Save() const;
    const Payment* FindOpen(std::string_view productId) const;

    Asking _ask;
    Books _books;
    Catalogue _catalogue;
    std::vector<std::string> _asking; // products whose window is open
    Lifetime _life;
};

// "5,99 €": a table price as this language's shops write theirs.
StoreCatalogueEntry PriceForPlayer(const IAPSettings& product, std::string_view languageCode);

} // namespace Purrfold
