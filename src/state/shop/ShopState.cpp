/*
 * Decides what each shop slot offers, whether it shows and when it starts anew. A slot draws its
 * item from its table record, limited by the player's stars and known items, and takes its
 * purchase limit from that item. A slot that was read has no table record until Bind or the
 * table's Update sets one, and without it the slot is neither shown nor renewed. Purchases in one
 * slot can open others.
 */
#include "state/shop/ShopState.h"

#include "data/catalogue/ItemData.h"
#include "data/settings/ShopItemSettings.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {

struct BuySignal : Signal<> {};

const ShopItemSettings* SettingsOf(const std::string& item) {
    return item.empty() ? nullptr : Service<IShopItemSettingsProvider>().Settings().Find(item);
}

const ShopSlotData* FindSlot(const std::vector<const ShopSlotData*>& slots, const std::string& name) {
    const auto found =
        std::find_if(slots.begin(), slots.end(), [&](const auto* slot) { return slot->Name == name; });
    return found == slots.end() ? nullptr : *found;
}

} // namespace

// A start in the future is pulled back to the current second, so a new slot cannot outlast its
// lifetime.
ShopSlotState::ShopSlotState(const ShopSlotData& data, std::int64_t timestamp)
    : Name(data.Name)
    , CreateTimestamp(std::min(timestamp, NowSeconds()))
    , RequiredSlots(data.RequiredSlots)
    , _data(&data)
    , _isRequiresSlots(!RequiredSlots.empty()) {
    // The item comes first, because the count is taken from it.
    UpdateItem();
    UpdateCount();
}

Signal<>& ShopSlotState::OnBuy() {
    return Service<BuySignal>();
}

void ShopSlotState::SetBought(int count) {
    _bought = count;
    OnBuy()();
}

void ShopSlotState::SetIsRequiresSlots(bool requires_) {
    _isRequiresSlots = requires_;
    Trigger(*this, IsRequiresSlotsProperty);
}

const ShopItemSettings* ShopSlotState::GetItem() const {
    return SettingsOf(ShopItemName);
}

std::int64_t ShopSlotState::GetExpireTimestamp() const {
    return _data && _data->LifeTime > 0 ? CreateTimestamp + _data->LifeTime : 0;
}

bool ShopSlotState::CanBeRendered(int starCount) const {
    if (!_data || !_data->Type) return false;
    if (const std::int64_t end = GetExpireTimestamp(); end >= 1 && NowSeconds() >= end) return false;
    const ShopItemSettings* item = GetItem();
    // The upper star limit is exclusive: with MaxStarCount 10 the item shows at 9 stars and is
    // gone at 10. Below 1 there is no limit.
    return item && (item->MaxStarCount < 1 || starCount < item->MaxStarCount);
}

bool ShopSlotState::IsVisible(int starCount) const {
    // The left side must stay first: it proves that GetItem is not null.
    return CanBeRendered(starCount) && starCount >= GetItem()->StarCount;
}

bool ShopSlotState::CanBeRendered() const {
    return CanBeRendered(Player().StarCount());
}
bool ShopSlotState::IsVisible() const {
    return IsVisible(Player().StarCount());
}

bool ShopSlotState::NeedTap() const {
    const ShopItemSettings* item = GetItem();
    const auto& taps = Player().ShopTaps;
    return item && item->TapToOpen && std::find(taps.begin(), taps.end(), item->ID) == taps.end();
}

void ShopSlotState::UpdateItem() {
    if (!_data || !_data->Items) return;
    // Without a player the choice is made for zero stars, and items that need known ones are left
    // out.
    const PlayerJState* player = PlayerPersistence::Instance().Find();
    const int stars = player ? player->StarCount() : 0;
    const auto isKnown = [&](const ItemData* item) {
        return player &&
               std::count(player->KnownItemsAndCats.begin(), player->KnownItemsAndCats.end(), item->Name);
    };
    std::vector<MergeResultData::Item> reached, unreached;
    for (const auto& candidate : _data->Items->List) {
        const ShopItemSettings* item = SettingsOf(candidate.Result);
        if (!item || (item->MaxStarCount > 0 && stars >= item->MaxStarCount)) continue;
        if (!std::all_of(item->ItemsToUnlock.begin(), item->ItemsToUnlock.end(), isKnown)) continue;
        (stars < item->StarCount ? unreached : reached).push_back(candidate);
    }
    // Items within the player's stars win over those still ahead. One of the latter is taken only
    // when the slot has none, so an item once promised stays until something is reached.
    if (!reached.empty()) {
        ShopItemName = MergeResultData(reached).GetOne();
        if (!ShopItemName.empty()) return;
        LogWarning("empty shop slot: " + std::to_string(reached.size()));
        for (const auto& one : reached)
            LogWarning(one.Result + " " + std::to_string(one.Chance) + " " + std::to_string(one.Weight));
    } else if (!unreached.empty() && ShopItemName.empty()) {
        ShopItemName = MergeResultData(unreached).GetOne(); // something to look forward to
    }
}

void ShopSlotState::UpdateCount() {
    const ShopItemSettings* item = GetItem();
    // Without an item the former count stays. A cap of 0 leaves the slot uncounted, so it cannot
    // sell out.
    if (!item) return;
    Count = item->GetBuyCap();
    Countable = Count > 0;
}

template <class Archive> void ShopSlotState::Fields(Archive& a) {
    a("Name", Name);
    a("CreateTimestamp", CreateTimestamp);
    a("ShopItemName", ShopItemName);
    a("Count", Count);
    a("Countable", Countable);
    a("RequiredSlots", RequiredSlots);
    a("IsRequiresSlots", _isRequiresSlots);
    a("Bought", _bought);
    if constexpr (Archive::IsReading) CreateTimestamp = std::min(CreateTimestamp, NowSeconds());
}
template void ShopSlotState::Fields(JsonWriter&);
template void ShopSlotState::Fields(JsonReader&);

ShopState::ShopState(const std::vector<const ShopSlotData*>& slots) {
    const std::int64_t now = NowSeconds();
    for (const ShopSlotData* slot : slots)
        States.push_back(std::make_shared<ShopSlotState>(*slot, now));
}

void ShopState::Bind(const std::vector<const ShopSlotData*>& slots) {
    for (const auto& state : States)
        state->SetData(FindSlot(slots, state->Name));
}

void ShopState::Update(const std::vector<const ShopSlotData*>& slots) {
    std::vector<std::shared_ptr<ShopSlotState>> updated;
    for (const ShopSlotData* slot : slots) {
        // Searching from the back lets the last of several states with one name win. The object
        // itself is kept, so holders of the pointer go on seeing the same slot.
        const auto kept = std::find_if(States.rbegin(), States.rend(),
                                       [&](const auto& s) { return s->Name == slot->Name; });
        if (kept == States.rend()) {
            updated.push_back(std::make_shared<ShopSlotState>(*slot, NowSeconds()));
            continue;
        }
        (*kept)->SetData(slot);
        if (!(*kept)->GetItem()) {
            (*kept)->UpdateItem();
            (*kept)->UpdateCount();
        }
        updated.push_back(*kept);
    }
    States = std::move(updated);
}

bool ShopState::Update() {
    const std::int64_t now = NowSeconds();
    bool renewed = false;
    for (auto& state : States) {
        const ShopSlotData* data = state->GetData();
        if (!data) continue;
        if (data->LifeTime > 0 && now >= state->CreateTimestamp + data->LifeTime) {
            // Lifetimes follow each other without a gap, however long the player was away.
            const std::int64_t missed = (now - state->CreateTimestamp - 1) / data->LifeTime;
            // With a start at 1000, a lifetime of 100 and now at 1250, missed is 249 / 100 = 2, so
            // the new slot starts at 1200 and ends at 1300. It is a new object: its purchases and
            // requirements begin again.
            state = std::make_shared<ShopSlotState>(*data, state->CreateTimestamp + missed * data->LifeTime);
            renewed = true;
        } else if (!state->IsVisible() && data->Items && data->Items->List.size() > 1) {
            state->UpdateItem();
            state->UpdateCount();
        }
    }
    return renewed;
}

void ShopState::ItemBought(const ShopSlotState& slot) {
    // Count is read as the purchase left it, so it must be lowered before this call. A sold-out
    // slot can give no more purchases, so its requirement is dropped even if some are missing: 3
    // needed and 1 bought would otherwise wait at 2.
    const bool soldOut = slot.Countable && slot.Count == 0;
    for (const auto& state : States) {
        const auto needed = state->RequiredSlots.find(slot.Name);
        if (needed == state->RequiredSlots.end()) continue;
        if (--needed->second <= 0 || soldOut) state->RequiredSlots.erase(needed);
        if (state->RequiredSlots.empty()) state->SetIsRequiresSlots(false);
    }
}

} // namespace Purrfold
