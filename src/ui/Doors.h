// The screens of other features that shared parts of the interface lead to: a plus beside the coins to the
// shop, a tap on a reward's picture to its description. The feature puts its own opener here:
//
//     Service<Doors>().settings = [] { Service<IWindowManager>().Show<SettingsWindow>(); };
#pragma once

#include "data/formats/MoneyName.h"
#include "data/formats/StuffBase.h"
#include "data/rewards/BoostersLoader.h"
#include "engine/base/Log.h"
#include "ui/stuff/PrintStuffOptions.h"

#include <functional>

namespace Purrfold {

struct CatData;
struct IsleData;
struct ItemData;

// Tabs of the shop, to be combined.
enum class ShopTabType { None = 0, Timed = 1, Gift = 2, Regular = 4, Buildings = 8, Carrots = 16, Real = 32 };
constexpr ShopTabType operator|(ShopTabType a, ShopTabType b) {
    return ShopTabType(int(a) | int(b));
}
constexpr bool Has(ShopTabType tabs, ShopTabType one) {
    return (int(tabs) & int(one)) != 0;
}

template <class... Args> class Door {
public:
    template <class Opener> void operator=(Opener opener) { _opener = std::move(opener); }
    bool LeadsSomewhere() const { return bool(_opener); }
    void operator()(Args... args) const {
        if (_opener)
            _opener(args...);
        else
            LogWarning("[Doors] nobody has put a screen here yet");
    }

private:
    std::function<void(Args...)> _opener;
};

struct Doors {
    // An open shop changes to these tabs; None is its usual first one.
    Door<ShopTabType> shop;
    Door<MoneyName> packs; // the same, at the packs of this currency
    Door<> settings, map, collection, quests, calendar, season, automergers;
    Door<> power;                       // more of it for the player
    Door<const std::string&> bugReport; // with this message to begin with

    // What something is.
    Door<const ItemData&> item;
    Door<const CatData&> cat;
    Door<MoneyName> money;
    Door<const IsleData&> island;
    Door<BoosterName> booster;
    Door<const std::string&> eventCurrency;
    Door<const StuffPointer&, const PrintStuffOptions&> seasonStuff; // items, cats and boosters of a pass
};

} // namespace Purrfold
