/*
 * Holds the changing state of items, generator stocks and aviary stages, while their fixed data is
 * looked up in the catalogue by name. Setters store the value first and then trigger the property,
 * so listeners read the new one. The archive functions serve both saving and loading, and on
 * loading they correct times that lie in the future.
 */
#include "state/entities/ItemState.h"

#include "data/catalogue/AviaryLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "state/Clock.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/PlayerPersistence.h"
#include "state/save/StuffForm.h"

namespace Purrfold {

// The three lookups ask the loader afresh each time, so a stage added to StateNames takes effect
// at the next call.
const AviaryData* AviaryState::Proto() const {
    return AviaryLoader::Instance().Get(Name);
}
const AviaryStateData* AviaryState::LastStateProto() const {
    return AviaryLoader::Instance().GetState(Name, LastStateName());
}
const AviaryStateData* AviaryState::NextStateProto() const {
    return AviaryLoader::Instance().GetNextState(Name, LastStateName());
}

ItemStoreState::ItemStoreState(int maxSpace, int internalGenerations, int externalGenerations)
    : LastSpawnTime(NowSeconds())
    , NextSpawnTime(LastSpawnTime)
    , InternalGenerations(internalGenerations)
    , ExternalGenerations(externalGenerations)
    , _maxSpace(maxSpace) {}

void ItemStoreState::SetItemCount(int count) {
    _itemCount = count;
    Trigger(*this, ItemCountProperty);
}

// The clock is read once and copied to the other times. This relies on the order in which the
// members are declared: NextSpawnTime has to stand before the two that copy it. A new item gets an
// empty list of serial rewards, whereas a default-constructed one has none.
ItemState::ItemState(std::string name, int durability, int amount, int healthPower)
    : Amount(amount)
    , NextSpawnTime(NowSeconds())
    , LastSpawnTime(NextSpawnTime)
    , InitTime(NextSpawnTime)
    , HealthPower(healthPower)
    , SerialRewards(std::in_place)
    , _durability(durability) {
    // The name has to be set before the prototype is looked up by it.
    Name = std::move(name);
    const ItemData* proto = GetProto();
    if (proto && proto->Aviary) Aviary = AviaryState{proto->Aviary->Name, proto->AviaryStateNames};
}

void ItemState::SetDurability(int collectionsLeft) {
    _durability = collectionsLeft;
    Trigger(*this, DurabilityProperty);
}

const ItemData* ItemState::GetProto() const {
    return ItemLoader::Instance().Get(Name);
}

void ItemState::ProceedRemove() {
    auto* items = OnScreen<ItemState>();
    const auto* held = items ? items->Find(ID) : nullptr;
    // Copying the pointer keeps this item alive until the function ends, since its name is still
    // needed after Remove.
    const auto alive = held ? *held : nullptr; // the board may be the last to hold it
    if (held) {
        items->Remove(ID);
        // Cleared only after Remove, which needs the identifier; from here on the item counts as
        // unregistered.
        ID = 0;
    }
    // Last, because it saves the game: a save with the item but without its cat power would stay wrong.
    if (Service<Location>().IsSpecialLevel())
        if (const ItemData* proto = GetProto(); proto && proto->CatPower > 0)
            Player().IncreaseCatPower(-proto->CatPower);
}

namespace {

// The wait between the two stays as long as it was when the clock went back.
template <class Archive> void SpawnTimes(Archive& a, std::int64_t& next, std::int64_t& last) {
    a("NextSpawnTime", next);
    a("LastSpawnTime", last);
    if constexpr (Archive::IsReading) {
        const std::int64_t saved = last;
        NotAfterNow(last);
        // Shifts the next time by as much as the last one was moved. If a saved last of 1200 is
        // brought back to 1000, a next of 1260 becomes 1060 and the wait remains 60. An unchanged
        // last shifts nothing.
        next -= saved - last;
    }
}

// Few items have it: the others do not write it.
template <class Archive, class List> void Rare(Archive& a, std::string_view name, List& list) {
    // Reading always asks for the name, since the code cannot know beforehand whether the save has
    // it.
    if (Archive::IsReading || !list.empty()) a(name, list);
}

} // namespace

template <class Archive> void ItemStoreState::Fields(Archive& a) {
    SpawnTimes(a, NextSpawnTime, LastSpawnTime);
    a("ItemCount", _itemCount);
    a("MaxSpace", _maxSpace);
    a("InternalGenerations", InternalGenerations);
    a("ExternalGenerations", ExternalGenerations);
}
template void ItemStoreState::Fields(JsonWriter&);
template void ItemStoreState::Fields(JsonReader&);

template <class Archive> void ItemState::Fields(Archive& a) {
    a("ID", ID);
    a("Name", Name);
    a("Durability", _durability);
    a("Amount", Amount);
    a.Past("LastRewardTime", LastRewardTime);
    SpawnTimes(a, NextSpawnTime, LastSpawnTime);
    a.Past("InitTime", InitTime);
    a("Aviary", Aviary);
    _catHouse.Field(a, "CatHouseID");
    a("ItemStore", ItemStore);
    a("FirstDropRewardRecieved", FirstDropRewardRecieved);
    a("CollectPriority", CollectPriority);
    a("IAPRequestID", IAPRequestID);
    a("HealthPower", HealthPower);
    // The saved name differs from the member's name; renaming it would lose the entries in
    // existing saves.
    Rare(a, "OwedRewards", LeftInside);
    Rare(a, "DrawnChoice", DrawnChoice);
}
template void ItemState::Fields(JsonWriter&);
template void ItemState::Fields(JsonReader&);

} // namespace Purrfold
