/*
 * Holds a cap for each currency, made of a base from the player table and the bonuses of items in
 * the camp. InitLevelValues starts from the base and takes in the items already there; after
 * Listen, items that come and go adjust the sum. Boosters are multiplied in by Get at each call,
 * so nothing is stored that would have to change with them.
 */
#include "state/money/MaxMoney.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "state/board/LevelJState.h"
#include "state/player/BoosterStateList.h"

#include <cmath>
#include <limits>

namespace Purrfold {

MaxMoney& MaxMoney::Instance() {
    return Service<MaxMoney>();
}

int MaxMoney::Get(MoneyName name) const {
    constexpr int unlimited = std::numeric_limits<int>::max();
    const auto found = _caps.find(name);
    // A sum of zero means that there is no cap, not that there is no room.
    if (found == _caps.end() || found->second.calculated == 0) return unlimited;
    // A sum of 5 with a multiplier of 1.5 gives 7.5 and so 8; a sum of 3 gives 4.5 and so 4.
    const float multiplier = Service<BoosterSums>().GetMultiplier(BoosterName::PLAYER_MAX_MONEY);
    // Halves go to the even number.
    const double cap = std::nearbyint(double(float(found->second.calculated) * multiplier));
    // Compared as a double, because a product beyond the int range must not be cast.
    return cap >= unlimited ? unlimited : int(cap);
}

void MaxMoney::InitBaseValues() {
    _caps.clear();
    for (const StuffMoney& money : PlayerLoader::Instance().Get().MaxMoney)
        _caps[money.Name].base += money.GetCount();
    // Goes through all currencies, also those missing from the table: for them the signal carries
    // 0, where Get answers with the largest int.
    for (const auto& [word, name] : EnumNames(MoneyName{}))
        Recompute(name);
}

void MaxMoney::InitLevelValues(const LevelJState& camp) {
    if (camp.FieldMatrix.IsEmpty()) return;
    InitBaseValues();
    const auto add = [&](std::int64_t id) {
        // An id met more than once counts once, since Add keeps the bonuses by id.
        if (const auto* item = id != 0 ? camp.Items.Find(id) : nullptr) Add(id, **item);
    };
    for (const FieldState& cell : camp.FieldMatrix)
        add(cell.ItemID());
    for (const auto& bubble : camp.Bubbles) // a house in there has only been moved
        for (const BubbleItemData& item : bubble->Items)
            add(item.ItemId);
}

void MaxMoney::Listen(LevelJState& camp) {
    _onAdd = camp.Items.AddEvent.Connect([this](std::int64_t id, const auto& item) { Add(id, *item); });
    _onRemove =
        camp.Items.RemoveEvent.Connect([this](std::int64_t id, const auto& item) { Remove(id, *item); });
}

void MaxMoney::StopListening() {
    _onAdd.Disconnect();
    _onRemove.Disconnect();
}

void MaxMoney::Add(std::int64_t id, const ItemState& item) {
    const ItemData* proto = item.GetProto();
    if (!proto) return;
    // The first bonus in a currency counts.
    for (const StuffMoney& bonus : proto->MaxMoneyBonus)
        if (_caps[bonus.Name].bonuses.try_emplace(id, bonus.GetCount()).second) Recompute(bonus.Name);
}

void MaxMoney::Remove(std::int64_t id, const ItemState& item) {
    const ItemData* proto = item.GetProto();
    if (!proto) return;
    // Add keeps one bonus per item and currency, so a second one in the same currency finds
    // nothing left to erase.
    for (const StuffMoney& bonus : proto->MaxMoneyBonus)
        if (_caps[bonus.Name].bonuses.erase(id)) Recompute(bonus.Name);
}

void MaxMoney::Recompute(MoneyName name) {
    Cap& cap = _caps[name];
    // Summed in 64 bits, so that large bonuses end at the largest int instead of wrapping round.
    std::int64_t sum = cap.base;
    for (const auto& [id, bonus] : cap.bonuses)
        sum += bonus;
    cap.calculated = int(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
    OnMaxMoneyChanged(name, cap.calculated);
}

} // namespace Purrfold
