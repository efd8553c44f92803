// The wallet. Each amount stays between 0 and its cap; a price list is paid whole or not at all.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/base/Signal.h"

#include <map>

namespace Purrfold {

struct ItemState;

enum class MoneyCap { Holds, Ignored };

class MoneyState {
public:
    struct Change {
        bool changed;
        int newAmount;
    };

    MoneyState() = default; // to be read
    static std::unique_ptr<MoneyState> ForNewPlayer();

    Signal<MoneyName, int> OnMoneyChanged; // the new amount
    Signal<MoneyName, int> OnMoneyTaken;   // how much less
    Signal<MoneyName, int, const ItemState*>
        OnMoneyGiven; // how much more, and the item that brought it, if any

    const std::map<MoneyName, int>& Storage() const { return _storage; }
    int GetMoneyValue(MoneyName name) const;
    // The one place where amounts change.
    Change SetMoneyValue(MoneyName name, std::int64_t value, MoneyCap cap = MoneyCap::Holds);
    bool AddMoneyValue(MoneyName name, std::int64_t delta, const ItemState* source = nullptr,
                       MoneyCap cap = MoneyCap::Holds);

    bool HasMoney(MoneyName name, int amount) const { return GetMoneyValue(name) >= amount; }
    bool HasMoney(const StuffMoney& price) const { return HasMoney(price.Name, price.GetCount()); }
    bool HasMoney(const MoneyList& prices) const;
    // Empty when it was paid; else what is missing, as negative amounts, and nothing was taken.
    [[nodiscard]] MoneyList TakeMoney(const MoneyList& prices);
    // Whether giving so much would run over the cap.
    bool CheckOverflow(MoneyName name, int amount) const;
    std::string ToString() const;

    template <class Archive> void Fields(Archive& a);

private:
    std::map<MoneyName, int> _storage;
};

// As the reports want it: "coins:stones:gems:power".
std::string BalanceText(const MoneyList& money);

} // namespace Purrfold
