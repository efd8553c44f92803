/*
 * Keeps a list of the houses on the board and moves cats through it: a bed may be reserved, then
 * the cat sleeps, and at the end it comes out or stays inside idle. The list follows the items as
 * they awake and are removed, and each entry shares its saved state with the item. One start time
 * per house drives the sleep of whichever cat is first in the list of sleepers. Pointers and
 * references to entries hold only until a house is added or removed.
 */
#include "agents/CatHouses.h"

#include "agents/WorldAgents.h"
#include "board/World.h"
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemParts.h"
#include "state/Clock.h"

namespace Purrfold {

// Reservations, sleepers and idle cats all take a spot: with 4 spots, 1 reservation, 1 sleeper and
// 1 idle cat, one is free. Init fills houses without looking at this number, so it can fall below
// zero; callers therefore compare with zero by order, not equality.
int CatHouse::GetFreeSpots() const {
    return settings->Spots - GetCount();
}

// ---- Houses come and go with their items

void CatHouses::Init() {
    World& world = _agents.world;
    for (const BoardItem* item : world.board.Items())
        Register(*item);
    _life += world.board.OnItemAwake.Connect([this](const BoardItem& item, Awakening) { Register(item); });
    _life += world.board.OnItemRemoved.Connect(
        [this](const BoardItem& item, ItemRemoveSource source) { Unregister(item, source); });

    std::vector<std::shared_ptr<CatState>> atHome;
    for (const auto& [id, cat] : world.levelState.Cats)
        if (cat->CatHouseID() != 0 && cat->GetProto()) atHome.push_back(cat);
    // The order of CatIDs is the order of sleeping, so the cats go back in by the time at which
    // they lay down.
    std::ranges::stable_sort(atHome, {}, [](const auto& cat) { return cat->StartSleepTime; });
    for (const auto& cat : atHome) {
        const CatHouse* house = Find(cat->CatHouseID());
        // The house is no longer registered, so the cat is detached from it and counts as being
        // outside.
        if (!house) {
            cat->SetCatHouseID(0);
            cat->StartSleepTime = 0;
        } else if (cat->IsGoingToSleep()) {
            house->state->CatIDs.TryAdd(cat->ID);
        } else {
            house->state->IdleCatIDs.TryAdd(cat->ID);
        }
    }
}

void CatHouses::Register(const BoardItem& item) {
    const CatHouseSettings* settings = ItemPartsLoader::Instance().CatHouse(item.Name());
    // The check by item keeps a house from being entered twice when its item awakes again.
    if (!settings || FindByItem(item.Id) || !_agents.world.board.IsAwake(item)) return;
    if (!item.State->GetCatHouse()) {
        auto house = std::make_shared<CatHouseState>();
        StateFactory::RegisterState(house, _agents.world.levelState.CatHouses);
        item.State->SetCatHouse(std::move(house));
    }
    const auto& state = item.State->GetCatHouse();
    // Init fills these lists again from the cats. StartSleepTime stays as it is, so the sleep in
    // progress goes on counting.
    state->CatIDs.Clear(); // from an earlier visit in this run
    state->IdleCatIDs.Clear();
    _houses.push_back({item.Id, state, settings, {}});
}

// Everybody out. In a bubble the house keeps its record.
void CatHouses::Unregister(const BoardItem& item, ItemRemoveSource source) {
    const CatHouse* found = FindByItem(item.Id);
    if (!found) return;
    // A copy, because the entry is erased below while its state is still needed.
    const CatHouse house = *found;
    for (const auto* ids : {&house.state->CatIDs, &house.state->IdleCatIDs})
        for (const auto& cat : CatsOf(*ids)) {
            RemoveCat(*cat);
            _agents.cats.PlaceCatAtCell(*cat, item.Cell);
        }
    // Only after the cats are out: RemoveCat looks the house up in this list.
    std::erase_if(_houses, [&](const CatHouse& other) { return other.item == item.Id; });
    if (source != ItemRemoveSource::BUBBLED) house.state->ProceedRemove();
}

// ---- Questions

const CatHouse* CatHouses::Find(std::int64_t stateId) const {
    const auto found = std::ranges::find(_houses, stateId, &CatHouse::StateID);
    return found == _houses.end() ? nullptr : &*found;
}
const CatHouse* CatHouses::FindByItem(ItemId item) const {
    const auto found = std::ranges::find(_houses, item, &CatHouse::item);
    return found == _houses.end() ? nullptr : &*found;
}
const CatHouse* CatHouses::FindAt(CellCoords cell) const {
    const BoardItem* item = _agents.world.board.ItemAt(cell);
    return item ? FindByItem(item->Id) : nullptr;
}

// Free spots alone are not enough: the item must also be on the board and awake.
bool CatHouses::HasRoom(const CatHouse& house) const {
    const BoardItem* item = _agents.world.board.Find(house.item);
    return house.GetFreeSpots() > 0 && item && _agents.world.board.IsAwake(*item);
}
int CatHouses::GetFreeSpots() const {
    int spots = 0;
    for (const CatHouse& house : _houses)
        if (HasRoom(house)) spots += house.GetFreeSpots();
    return spots;
}

const CatHouse* CatHouses::GetCatHouse() const {
    const CatHouse* best = nullptr;
    for (const CatHouse& house : _houses) {
        if (!HasRoom(house)) continue;
        // Compares how many are inside, not how many spots are left: 1 of 2 wins over 2 of 5. On a
        // tie the earlier house stays.
        if (!best || house.GetCount() < best->GetCount()) best = &house;
    }
    return best;
}
const CatHouse* CatHouses::GetCatHouseWithIdleCat() const {
    const auto found = std::ranges::find_if(_houses, &CatHouse::HasIdleCat);
    return found == _houses.end() ? nullptr : &*found;
}

// Returns a list of its own, so callers may add and remove ids while they go through it. Ids
// without a cat in the level state are skipped.
std::vector<std::shared_ptr<CatState>> CatHouses::CatsOf(const UniqueEntityList<std::int64_t>& ids) const {
    std::vector<std::shared_ptr<CatState>> cats;
    for (const std::int64_t id : ids)
        if (const auto* cat = _agents.world.levelState.Cats.Find(id)) cats.push_back(*cat);
    return cats;
}

// ---- Sleep

double CatHouses::GetFullSleep(const CatState& cat, const CatHouse& house) const {
    // In seconds: a multiplier of 1.5, a duration of 60 and a cat speed of 2 give 45. The cat must
    // have a proto.
    return cat.GetProto()->SleepMultiplier * house.settings->SleepDuration / _agents.CatSpeed();
}

std::shared_ptr<CatState> CatHouses::FindSleeper(const CatHouse& house) const {
    const auto cats = CatsOf(house.state->CatIDs);
    return cats.empty() ? nullptr : cats.front();
}

std::int64_t CatHouses::SecondsToWakeUp(const CatHouse& house) const {
    const auto sleeper = FindSleeper(house);
    if (!sleeper) return 0;
    const std::int64_t full = std::llround(GetFullSleep(*sleeper, house));
    // With a start at 1000 and a full sleep of 45, 15 seconds are left at 1030 and 0 at 1100. A
    // start in the future gives no more than the full sleep.
    return std::clamp<std::int64_t>(house.state->StartSleepTime + full - NowSeconds(), 0, full);
}

std::int64_t CatHouses::WakeupTimeOfAll() const {
    std::int64_t last = 0;
    for (const CatHouse& house : _houses) {
        double sleep = 0; // one after another
        for (const auto& cat : CatsOf(house.state->CatIDs))
            sleep += GetFullSleep(*cat, house);
        // Without a start time the first sleep is counted from now. Sleeps of 45 and 60 from 1000
        // on end at 1105.
        const std::int64_t start =
            house.state->StartSleepTime > 0 ? house.state->StartSleepTime : NowSeconds();
        if (sleep > 0) last = std::max<std::int64_t>(last, start + std::llround(sleep));
    }
    return last;
}

// Each house is passed as a copy, which stays valid when the list moves in memory; the state
// behind it is shared, so changes still reach the house.
void CatHouses::Update() {
    // By index: a cat that wakes may change the list.
    for (std::size_t i = 0; i < _houses.size(); ++i)
        WakeSleepers(CatHouse(_houses[i]));
}

// One sleep follows the other; a long absence ends as many as fit into it.
void CatHouses::WakeSleepers(const CatHouse& house) {
    std::int64_t& start = house.state->StartSleepTime;
    const std::int64_t now = NowSeconds();
    while (const auto sleeper = FindSleeper(house)) {
        // No sleep has begun yet, or the start lies ahead of the clock: the sleep begins now.
        if (start < 1 || start > now) start = now;
        const std::int64_t end = start + std::llround(GetFullSleep(*sleeper, house));
        if (end > now) return;
        if (_agents.cats.CanQuitHouseIdle())
            RemoveCat(*sleeper);
        else
            ConvertCatFromSleepToIdle(house, *sleeper);
        // Both branches above may have set the start to 0, so this comes last. The next sleep
        // begins where this one ended: with sleeps of 45 and 60 from 1000 on, at 1050 the first
        // cat is up and the second sleeps since 1045.
        start = end;
    }
    start = 0;
}

// ---- Coming and going

std::set<std::int64_t>& CatHouses::ReservesOf(const CatHouse& house) {
    // Callers hold a constant reference or a copy, so the entry itself is looked up. The house
    // must still be registered.
    return std::ranges::find(_houses, house.item, &CatHouse::item)->reserves;
}
bool CatHouses::Reserve(const CatHouse& house, const CatState& cat) {
    // Asking again for the same cat succeeds even in a full house and takes no second spot.
    if (house.reserves.contains(cat.ID)) return true;
    if (house.GetFreeSpots() <= 0) return false;
    ReservesOf(house).insert(cat.ID);
    return true;
}
void CatHouses::CancelReserve(const CatHouse& house, const CatState& cat) {
    ReservesOf(house).erase(cat.ID);
}
void CatHouses::CancelReserves(const CatState& cat) {
    for (CatHouse& house : _houses)
        house.reserves.erase(cat.ID);
}
bool CatHouses::CanPutCat(const CatHouse& house, const CatState& cat) const {
    const BoardItem* item = _agents.world.board.Find(house.item);
    // The cat's own reservation is already counted as taken. In a full house it may therefore
    // still go in, while another cat would need one more spot.
    const int needed = house.reserves.contains(cat.ID) ? 0 : 1;
    return item && _agents.world.board.IsAwake(*item) && house.GetFreeSpots() >= needed;
}

bool CatHouses::AddCat(const CatHouse& house, CatState& cat) {
    // A reservation of this cat still counts here, so in an otherwise full house it has to be
    // cancelled first. Only the lists of the house change; the cat's own CatHouseID, by which
    // RemoveCat finds the house, is not set here.
    if (house.GetFreeSpots() <= 0 || !house.state->CatIDs.TryAdd(cat.ID)) return false;
    // Only the first sleeper starts the clock; later ones wait for their turn.
    if (house.state->CatIDs.Count() == 1) house.state->StartSleepTime = NowSeconds();
    return true;
}
bool CatHouses::IdleCat(const CatHouse& house, CatState& cat) {
    return house.GetFreeSpots() > 0 && house.state->IdleCatIDs.TryAdd(cat.ID);
}

void CatHouses::RemoveCat(CatState& cat) {
    const CatHouse* house = Find(cat.CatHouseID());
    if (house) {
        // Has to be known before the removal. When the first one leaves, the clock is reset and
        // the next sleep starts afresh; when a waiting one leaves, the current sleep goes on.
        const bool wasFirst = !house->state->CatIDs.IsEmpty() && *house->state->CatIDs.begin() == cat.ID;
        if (house->state->CatIDs.TryRemove(cat.ID)) {
            cat.SetStamina(cat.GetProto()->MaxStamina);
            if (wasFirst) house->state->StartSleepTime = 0;
        }
        house->state->IdleCatIDs.TryRemove(cat.ID);
    }
    cat.SetCatHouseID(0);
    cat.SetSleeping(false);
    cat.StartSleepTime = 0;
    if (house) _agents.cats.PlaceCatAtItemPosition(cat, house->item);
    _agents.cats.OnCatWakeUp(cat);
}

// The cat keeps its CatHouseID and its spot, so the number of free spots does not change.
void CatHouses::ConvertCatFromSleepToIdle(const CatHouse& house, CatState& cat) {
    house.state->CatIDs.TryRemove(cat.ID);
    house.state->IdleCatIDs.TryAdd(cat.ID);
    house.state->StartSleepTime = 0;
    cat.SetStamina(cat.GetProto()->MaxStamina);
    cat.SetSleeping(false);
    cat.StartSleepTime = 0;
}

void CatHouses::ConvertAllCatsFromSleepToIdle(const CatHouse& house) {
    for (const auto& cat : CatsOf(house.state->CatIDs))
        ConvertCatFromSleepToIdle(house, *cat);
}

void CatHouses::RemoveBestSleepingCat(const CatHouse& house) {
    std::shared_ptr<CatState> best;
    // On equal levels the later one wins: of levels 2, 5 and 5 the third cat is woken.
    for (const auto& cat : CatsOf(house.state->CatIDs))
        if (!best || cat->GetProto()->Level >= best->GetProto()->Level) best = cat;
    if (!best) return;
    RemoveCat(*best);
    Service<IGameLogging>().OnCampPetAlarm(best->Name, best->Nick);
}

} // namespace Purrfold
