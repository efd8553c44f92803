#include "ui/money/Paying.h"

#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"
#include "ui/stuff/StuffViewer.h"
#include "ui/windows/InfoWindows.h"

namespace Purrfold {

namespace {

Task<bool> Deliver(std::function<Task<bool>()> deliver) {
    try {
        co_return co_await deliver();
    } catch (const std::exception& error) {
        LogError(std::string("[Paying] ") + error.what());
    }
    co_return false;
}

} // namespace

bool ArePurchasesOn() {
    return SettingsPreset::GameSettings().purchases;
}

std::optional<MoneyName> FindMissing(const MoneyList& price) {
    std::map<MoneyName, int> asked;
    for (const StuffMoney& money : price)
        if (!Player().Money->HasMoney(money.Name, asked[money.Name] += money.GetCount())) return money.Name;
    return {};
}

bool HasCap(MoneyName money) {
    constexpr int beyondReach = 1'000'000;
    return MaxMoney::Instance().Get(money) < beyondReach;
}

bool AreGemsLocked(const MoneyList& price) {
    return !ArePurchasesOn() && GetGemsCost(price) > 0;
}

bool CanPay(const MoneyList& price, AskFirst first) {
    const auto missing = FindMissing(price);
    const bool isLocked = AreGemsLocked(price);
    if (isLocked && (first == AskFirst::Lock || !missing))
        ShowInfo("CannotSpendGemsInfoWindow");
    else if (missing)
        ShowNoMoney(*missing);
    return !missing && !isLocked;
}

bool MayPurchase() {
    if (!ArePurchasesOn()) ShowInfo("CannotPurchaseInfoWindow");
    return ArePurchasesOn();
}

Task<bool> PayFor(MoneyList price, std::function<Task<bool>()> deliver) {
    price = StuffViewer::FixMoney(price);
    if (!Player().Money->TakeMoney(price).empty()) co_return false;
    const bool isDelivered = co_await Deliver(std::move(deliver));
    if (!isDelivered)
        for (const StuffMoney& money : price)
            Player().Money->AddMoneyValue(money.Name, money.GetCount(), nullptr, MoneyCap::Ignored);
    co_return isDelivered;
}

} // namespace Purrfold
