/*
 * Sells goods against the player's wallet in a fixed order: check, take the price, hand over, then
 * report and ask for a save. When the handing over fails, the price is paid back and neither
 * report nor save follows.
 */
#include "state/money/Sale.h"

#include "state/money/MoneyState.h"
#include "state/outside/ProgressSaver.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold {

MoneyList FixPrice(const MoneyList& price) {
    MoneyList fixed;
    for (const StuffMoney& money : price)
        fixed.emplace_back(money.Name, money.GetCount());
    return fixed;
}

SaleAnswer CheckPrice(const MoneyList& price) {
    // Comes before the look into the wallet, so locked gems are the answer even when money is
    // missing too.
    if (GetGemsCost(price) > 0 && !SettingsPreset::GameSettings().purchases) return SaleAnswer::GemsLocked;
    return Player().Money->HasMoney(price) ? SaleAnswer::Sold : SaleAnswer::MoneyMissing;
}

// The price is read again for the check, the payment, the refund and the report, so its amounts
// must be fixed beforehand for these to agree.
SaleAnswer Sell(const Sale& sale) {
    if (const SaleAnswer refusal = CheckPrice(sale.price); refusal != SaleAnswer::Sold) return refusal;
    // The money goes first: goods that are money themselves find the room that it leaves.
    if (!Player().Money->TakeMoney(sale.price).empty()) return SaleAnswer::MoneyMissing;
    bool isHandedOver = false;
    try {
        isHandedOver = sale.handOver();
    } catch (const std::exception& error) {
        LogError(std::string("[Sale] ") + sale.use + ": " + error.what());
    }
    if (!isHandedOver) {
        // The cap would swallow part of the refund: with 150 held over a cap of 100 and a price of
        // 60, the 90 left would only come back to 100.
        for (const StuffMoney& money : sale.price)
            Player().Money->AddMoneyValue(money.Name, money.GetCount(), nullptr, MoneyCap::Ignored);
        return SaleAnswer::NotHandedOver;
    }
    if (!sale.price.empty() && !sale.use.empty())
        Service<IGameLogging>().BalanceSpend(BalanceText(sale.price), sale.use);
    Service<ProgressSaver>().Ask();
    return SaleAnswer::Sold;
}

} // namespace Purrfold
