/*
 * Keeps the player's amounts. In play each change goes through SetMoneyValue, which limits the
 * value, stores it, and then tells the listeners and the quests. AddMoneyValue builds on it with a
 * difference, and TakeMoney on that with a whole price list, checked in full before the first
 * amount is taken. Sums are made in 64 bits and cut to int before they are stored.
 */
#include "state/money/MoneyState.h"

#include "data/catalogue/ConstantsLoader.h"
#include "state/money/MaxMoney.h"
#include "state/outside/QuestReports.h"
#include "state/outside/Reporting.h"
#include "state/save/Json.h"

#include <limits>

namespace Purrfold {

namespace {
int Saturated(std::int64_t amount) {
    return int(
        std::clamp<std::int64_t>(amount, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}
} // namespace

// Pays the starting money through AddMoneyValue, so the caps hold here too. MaxMoney needs its
// base values before this, since without them it knows no cap.
std::unique_ptr<MoneyState> MoneyState::ForNewPlayer() {
    auto wallet = std::make_unique<MoneyState>();
    for (const StuffMoney& money : PlayerLoader::Instance().Get().Money)
        wallet->AddMoneyValue(money.Name, money.GetCount());
    return wallet;
}

int MoneyState::GetMoneyValue(MoneyName name) const {
    const auto found = _storage.find(name);
    return found == _storage.end() ? 0 : found->second;
}

// With a cap of 100 and 150 held, a value of 200 leaves 150, while 120 is stored as 120 and is
// from then on the most. With the cap ignored, 200 is stored.
MoneyState::Change MoneyState::SetMoneyValue(MoneyName name, std::int64_t value, MoneyCap capRule) {
    const int old = GetMoneyValue(name), cap = MaxMoney::Instance().Get(name);
    value = std::max<std::int64_t>(value, 0);
    // What lies above the cap already stays the player's, but does not grow.
    const std::int64_t most =
        capRule == MoneyCap::Ignored ? std::numeric_limits<int>::max() : std::max(old, cap);
    const int amount = int(std::min(value, most));
    // Stored before anybody is told, so a listener that reads the wallet finds the new amount.
    _storage[name] = amount;
    if (amount != old) {
        OnMoneyChanged(name, amount);
        SetUserProperty(Purrfold::ToString(name), amount);
    }
    // Told last: a quest may pay into this very wallet.
    auto& quests = Service<QuestReports>();
    // Looks at the value asked for, not the one stored: adding 5 to a full wallet of 100 still
    // counts, though the amount stays the same.
    if (value >= cap) quests.ProgressAim("money_cap", {name});
    quests.ProgressAim("resource_count", {name, amount});
    // This is what the call itself stored; a quest paid just above may have moved the wallet on
    // already.
    return {amount != old, amount};
}

// The signals carry what really moved, which the limits can make less than delta: at 95 of 100,
// adding 10 reports 5, and taking 10 from 4 reports 4.
bool MoneyState::AddMoneyValue(MoneyName name, std::int64_t delta, const ItemState* source, MoneyCap cap) {
    const int old = GetMoneyValue(name);
    const auto [changed, amount] = SetMoneyValue(name, old + delta, cap);
    if (changed && delta > 0) OnMoneyGiven(name, amount - old, source);
    if (changed && delta < 0) OnMoneyTaken(name, old - amount);
    return changed;
}

namespace {

// What a price list comes to, with its random parts drawn.
std::map<MoneyName, std::int64_t> Sum(const MoneyList& prices) {
    // Entries in the same currency are added up, so two prices of 60 fail against 100 held. Each
    // call draws anew: unless the prices were fixed before, HasMoney and TakeMoney may judge
    // different amounts.
    std::map<MoneyName, std::int64_t> sums;
    for (const StuffMoney& price : prices)
        sums[price.Name] += price.GetCount();
    return sums;
}

} // namespace

bool MoneyState::HasMoney(const MoneyList& prices) const {
    const auto sums = Sum(prices);
    return std::all_of(sums.begin(), sums.end(),
                       [&](const auto& sum) { return GetMoneyValue(sum.first) >= sum.second; });
}

MoneyList MoneyState::TakeMoney(const MoneyList& prices) {
    MoneyList shortfalls;
    const auto sums = Sum(prices);
    // Goes on after the first shortfall, so that all missing currencies are listed: 30 held
    // against a price of 50 gives -20.
    for (const auto& [name, price] : sums)
        if (const std::int64_t left = GetMoneyValue(name) - price; left < 0)
            shortfalls.emplace_back(name, Saturated(left));
    if (!shortfalls.empty()) return shortfalls;
    for (const auto& [name, price] : sums)
        AddMoneyValue(name, -price);
    LogInfo("Player now have money: coins - " + ToString());
    return {};
}

bool MoneyState::CheckOverflow(MoneyName name, int amount) const {
    // Widened before the addition, which could overflow an int near its limit. Zero or less
    // doesn't count as overflow, even when the wallet is above its cap already.
    return amount > 0 && std::int64_t(GetMoneyValue(name)) + amount > MaxMoney::Instance().Get(name);
}

std::string MoneyState::ToString() const {
    std::string text = "============CURRENT-MONEY===========\n";
    for (const auto& [word, name] : EnumNames(MoneyName{}))
        text += std::string(word) + ": " + std::to_string(GetMoneyValue(name)) + "/" +
                std::to_string(MaxMoney::Instance().Get(name)) + "\n";
    return text + "===================================\n";
}

std::string BalanceText(const MoneyList& money) {
    const auto sum = [&](MoneyName name) {
        int amount = 0;
        for (const StuffMoney& one : money)
            if (one.Name == name) amount += one.GetCount();
        return std::to_string(amount) + ":";
    };
    // Currencies that the list lacks show as 0, and the last place is a constant: 30 coins and 2
    // gems give "30:0:2:0".
    return sum(MoneyName::COINS) + sum(MoneyName::STONES) + sum(MoneyName::GEMS) + "0";
}

template <class Archive> void MoneyState::Fields(Archive& a) {
    if constexpr (Archive::IsReading) {
        std::map<MoneyName, std::int64_t> saved; // the whole of what a wallet can hold
        a("_storage", saved);
        _storage.clear();
        // Read in 64 bits, so an amount too large for an int becomes the largest one, and a
        // negative one becomes 0. The cap isn't applied here, and no signal is sent.
        for (const auto& [name, amount] : saved)
            _storage[name] = std::max(Saturated(amount), 0);
    } else {
        a("_storage", _storage);
    }
}
template void MoneyState::Fields(JsonWriter&);
template void MoneyState::Fields(JsonReader&);

} // namespace Purrfold
