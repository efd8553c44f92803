/*
 * Keeps what changes about a cat in play: stamina, the item it holds, its house and its sleep.
 * Item and house are remembered by identifier and looked up on the board on screen. Changes of
 * house or sleep go out through one signal shared by all cats, which does not say which cat it
 * was.
 */
#include "state/entities/CatState.h"

#include "data/catalogue/CatLoader.h"
#include "data/formats/StuffKinds.h"
#include "state/save/Json.h"

namespace Purrfold {

namespace {
// A type of its own, so that the service found by type is not shared with some other plain signal.
struct SleepSignal : Signal<> {};
} // namespace

void CatHouseState::ProceedRemove() {
    RemoveFromBoard(*this);
}

CatState::CatState(std::string name, std::string nick, CatStatus status, int stamina, BoardPosition position)
    : Nick(std::move(nick))
    , Status(status)
    , Position(position)
    , _stamina(stamina) {
    Name = std::move(name);
}

Signal<>& CatState::SleepChanged() {
    return Service<SleepSignal>();
}

void CatState::SetStamina(int stamina) {
    _stamina = stamina;
    OnStaminaChangedEvent(*this);
}

void CatState::SetItem(std::shared_ptr<ItemState> item, std::string itemSourceName) {
    _item.Set(std::move(item));
    _itemSourceName = std::move(itemSourceName);
}

// If cat and house are both missing from the board on screen, the identifier is kept. If the cat
// is there and the house is not, it is set to 0, which also raises the sleep signal.
std::shared_ptr<CatHouseState> CatState::CatHouseState() {
    const auto* houses = OnScreen<Purrfold::CatHouseState>();
    if (const auto* house = houses ? houses->Find(_catHouseId) : nullptr) return *house;
    // Only its own board knows whether the house is gone.
    if (const auto* cats = OnScreen<CatState>(); cats && cats->Contains(ID)) SetCatHouseID(0);
    return nullptr;
}

void CatState::SetCatHouseID(std::int64_t id) {
    // The exchange stores the new value and yields the old one, so only a real change is told.
    if (std::exchange(_catHouseId, id) != id) SleepChanged()();
}

void CatState::SetSleeping(bool sleeping) {
    _sleeping = sleeping;
    SleepChanged()();
}

const CatData* CatState::GetProto() const {
    // A failed lookup is not remembered and is tried again at the next call.
    if (!_proto) _proto = CatLoader::Instance().Get(Name);
    return _proto;
}

StuffPointer CatState::AsStuff() const {
    auto stuff = std::make_shared<StuffCat>(Name);
    stuff->CatStateID = ID;
    return stuff;
}

void CatState::ProceedRemove() {
    RemoveFromBoard(*this);
}

// The flag for sleeping outside a house is not saved, so a loaded cat starts with it off.
template <class Archive> void CatState::Fields(Archive& a) {
    a("ID", ID);
    a("Name", Name);
    a("Nick", Nick);
    a("IsGuest", IsGuest);
    a("Status", Status);
    a("Stamina", _stamina);
    _item.Field(a, "ItemID");
    a("ItemSourceName", _itemSourceName);
    a.Past("StartSleepTime", StartSleepTime);
    a("X", Position.X);
    a("Y", Position.Y);
    a("Z", Position.Z);
    a("CatHouseID", _catHouseId);
}
template void CatState::Fields(JsonWriter&);
template void CatState::Fields(JsonReader&);

} // namespace Purrfold
