// How much of each currency the player can hold: what the tables say, more for certain items in the camp, and
// all of it raised by boosters.
#pragma once

#include "data/formats/MoneyName.h"
#include "engine/base/Signal.h"

#include <cstdint>
#include <map>
#include <string>

namespace Purrfold {

class LevelJState;
struct ItemState;

class MaxMoney {
public:
    static MaxMoney& Instance();

    Signal<MoneyName, int> OnMaxMoneyChanged; // the cap without boosters

    int Get(MoneyName name) const; // the largest number when there is no cap
    void InitBaseValues();         // before any wallet is made
    void InitLevelValues(const LevelJState& camp);
    void Listen(LevelJState& camp);
    void StopListening();

private:
    void Add(std::int64_t id, const ItemState& item);
    void Remove(std::int64_t id, const ItemState& item);
    void Recompute(MoneyName name);

    struct Cap {
        int base = 0, calculated = 0;
        std::map<std::int64_t, int> bonuses; // by item
    };
    std::map<MoneyName, Cap> _caps;
    Connection _onAdd, _onRemove;
};

} // namespace Purrfold
