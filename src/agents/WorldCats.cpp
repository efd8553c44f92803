/*
 * Keeps a live Cat for every saved cat that the catalogue knows, and decides who comes, goes,
 * works and sleeps. Init revives the saved ones; new ones pass through AddCat, which saves the
 * state, registers the live cat, welcomes it and then tells the listeners. Requests of the player
 * go as events to the behavior of the least busy cat. Changes of sleep only mark the count as
 * stale, and Update settles it before the cats live their frame. Removed cats wait in `_gone`
 * until the end of Update, because one may be removed while its own code still runs.
 */
#include "agents/WorldCats.h"

#include "agents/WorldAgents.h"
#include "agents/tasks/CatTasks.h"
#include "board/CellSearch.h"
#include "board/World.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/CatLoader.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/LevelData.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

namespace {
// These names are both sent to a cat's behavior and compared with what it follows, so they must
// agree with the events in the cat graph.
constexpr std::string_view TO_HOUSE_IDLE_EVENT_NAME = "GoToHouseForIdle";
constexpr std::string_view GO_COLLECT_EVENT_NAME = "GoCollect";
constexpr std::string_view GO_BUILD_EVENT_NAME = "GoBuild";
constexpr std::string_view GO_FASTER_EVENT_NAME = "GoFaster";

// For the player.
bool IsOnErrand(const Cat& cat) {
    return cat.behavior.Following() == GO_COLLECT_EVENT_NAME ||
           cat.behavior.Following() == GO_BUILD_EVENT_NAME;
}
} // namespace

WorldCats* WorldCats::Find() {
    WorldAgents* agents = WorldAgents::Find();
    return agents ? &agents->cats : nullptr;
}

void WorldCats::Init() {
    World& world = _agents.world;
    _catActionsCap = ConstantsLoader::Instance().Get().MaxActiveCats;
    // A copy: who is welcomed may bring others.
    std::vector<std::shared_ptr<CatState>> saved;
    for (const auto& [id, cat] : world.levelState.Cats)
        saved.push_back(cat);
    for (const auto& cat : saved) {
        if (!cat->GetProto()) {
            LogError("Cat " + cat->Name + " is broken! The catalogue does not know it.");
            // It stays in the save but gets no live Cat, so Find by its ID gives null.
            continue;
        }
        const bool isNewcomer = cat->Nick.empty(); // given before anybody was here to receive it
        // Welcome needs only the state, so it can come before Register here.
        if (isNewcomer) Welcome(*cat, *cat->GetProto());
        // The map keeps the camp's state: who slept on the grass lies down again by himself.
        if (cat->CatHouseID() == 0) cat->SetSleeping(false);
        // Who still sleeps after the line above has a house, and is therefore out of sight.
        Register(cat).isHidden = cat->IsSleeping();
    }
    if (!_agents.isKnownBoard) AddInitialCats();
    // Connected last: the cats brought in above do not pass through these handlers, and Register
    // has marked the count as stale for them already.
    _life += world.board.OnItemAdded.Connect([this](const BoardItem& item) { Relay(item, AddProperty); });
    _life += world.board.OnItemRemoved.Connect(
        [this](const BoardItem& item, ItemRemoveSource) { Relay(item, RemoveProperty); });
    _life += CatState::SleepChanged().Connect([this] { _isCountStale = true; });
}

void WorldCats::AddInitialCats() {
    for (const CatSpawnData& spawn : _agents.world.levelData.CatSpawns)
        if (const CatData* data = CatLoader::Instance().Get(spawn.Name))
            AddCat(*data, CatStatus::ACTIVE, _agents.PlaceOf(spawn));
        else
            LogError("Can't find cat model with name " + spawn.Name);
}

void WorldCats::Relay(const BoardItem& item, PropertyName property) {
    // Items of the cat collection set off the same properties as cats do, so both kinds reach the
    // listeners in one way.
    if (CatLoader::Instance().IsCatCollectionItem(item.Data->Type)) Trigger(*this, property, *item.State);
}

// ---- Coming and going

Cat& WorldCats::Register(std::shared_ptr<CatState> state) {
    auto cat = std::make_unique<Cat>(_agents, std::move(state), CatGraph());
    // `state` has been moved from, so everything below goes through the cat. The state points back
    // to its live cat without owning it.
    cat->state->Script = cat.get();
    _indexes.Add(cat->data, *cat->state);
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.Cats[cat->state->Name];
    _isCountStale = true;
    // Each Cat sits in its own allocation, so the reference holds while `_cats` grows.
    return *_cats.emplace_back(std::move(cat));
}

// A name of its own, and everybody hears of it.
void WorldCats::Welcome(CatState& cat, const CatData& data) {
    auto& names = _agents.world.levelState.CatNames;
    const auto& pool = NamesLoader::Instance();
    if (cat.Nick.empty()) {
        const auto free = pool.ChooseName({names.begin(), names.end()});
        // When all names are taken, one is drawn from the whole pool and may repeat; if the pool
        // gives nothing, it is "Cat".
        cat.Nick = free ? *free : pool.ChooseName({}).value_or("Cat");
    }
    if (std::ranges::find(names, cat.Nick) == names.end()) names.push_back(cat.Nick);
    // Replaces the plain MaxStamina that AddCat starts with: 10, a merge boost of 2 and a level
    // bonus of 3 make 15.
    cat.SetStamina(data.MaxStamina + data.MergeStaminaBoost + _agents.world.levelData.CatBonusStamina);

    PlayerJState& player = Player();
    // Only the first cat of a kind is news; later ones skip the log and the tap list.
    if (std::ranges::find(player.KnownItemsAndCats, data.Name) == player.KnownItemsAndCats.end()) {
        player.KnownItemsAndCats.push_back(data.Name);
        Service<IGameLogging>().OnNewItemLearned(data.Name, true);
        player.ItemsAndCatsReadyForTap.Add(data.Name);
    }
    _agents.world.board.ProgressAim("item", {"cat_" + data.Name});
    _agents.world.board.ProgressAim("item_tag", {data.Tags});
    // RemoveCat takes the same amount away again.
    if (Service<Location>().IsSpecialLevel()) player.IncreaseCatPower(data.CatPower);
}

std::shared_ptr<CatState> WorldCats::AddCat(const CatData& data, CatStatus status, Vec2 place,
                                            WithEffect effect, const std::string& nick) {
    LogInfo("Add cat at position: " + std::to_string(place.x) + ", " + std::to_string(place.y));
    const Board::Act act(_agents.world.board);
    auto state = std::make_shared<CatState>(data.Name, nick, status, data.MaxStamina,
                                            BoardPosition{place.x, place.y, 0});
    // Must be read before Welcome, which gives a name to those that came without one; afterwards a
    // guest could not be told from the rest.
    state->IsGuest = !nick.empty();
    StateFactory::RegisterState(state, _agents.world.levelState.Cats);
    Cat& cat = Register(state);
    // New ones are the last to be sent to bed, see TrySendSomeCatsInHouse.
    cat.isNew = true;
    Welcome(*state, data);
    CatAdded(cat, effect);
    // Last of the announcements, when the cat has its name and stamina and stands in the indexes.
    Trigger(*this, AddProperty, *state);
    // The count is settled only in the next Update; until then a request would still be refused as
    // if all slept.
    _allCatsSleep = false;
    return state;
}

std::shared_ptr<CatState> WorldCats::AddCatAtCell(const CatData& data, CellCoords cell, WithEffect effect,
                                                  const std::string& nick) {
    // 0.4 of a cell to each side of the middle, so the cat stays between 0.1 and 0.9 and never
    // lands in the next cell.
    constexpr float jitter = 40;
    return AddCat(data, CatStatus::ACTIVE, GetCellPosition(cell, jitter), effect, nick);
}
std::shared_ptr<CatState> WorldCats::AddCatAtRandomPosition(const CatData& data) {
    return AddCat(data, CatStatus::ACTIVE, GetRandomPosition());
}
std::shared_ptr<CatState> WorldCats::AddInheritedCat(const CatData& data, const CatState& old) {
    // Only status and place are taken over; name and stamina are given afresh by Welcome.
    return AddCat(data, old.Status, {old.Position.X, old.Position.Y});
}

void WorldCats::RemoveCat(CatState& removed) {
    const auto found = std::ranges::find(_cats, removed.ID, &Cat::Id);
    // Without a live cat there is nothing to undo here, and the state alone is removed.
    if (found == _cats.end()) return removed.ProceedRemove();
    World& world = _agents.world;
    const Board::Act act(world.board);
    Cat& cat = **found;
    // A pointer of its own keeps the state alive to the end of this method, whoever else lets go
    // of it.
    const auto state = cat.state;
    // The behavior ends first, while reservations, house and indexes still stand as it knows them.
    cat.behavior.Reset(cat);
    CancelCatReservations(cat);
    PutIntoBubble(cat);
    _agents.houses.CancelReserves(*state);
    if (state->CatHouseID() != 0) _agents.houses.RemoveCat(*state);
    CatRemoved(cat);
    // Moved, not destroyed: the call may come from within this cat's Live, and `cat` is still used
    // below. Update frees it.
    _gone.push_back(std::move(*found));
    _cats.erase(found);
    _indexes.Remove(*state);
    std::erase(world.levelState.CatNames, state->Nick);
    state->ProceedRemove();
    _isCountStale = true;
    // Only now, when the cat is out of list, indexes and save, so that whoever counts in answer no
    // longer finds it.
    Trigger(*this, RemoveProperty, *state);
    if (Service<Location>().IsSpecialLevel()) Player().IncreaseCatPower(-cat.data.CatPower);
}

void WorldCats::SellCat(CatState& cat) {
    const CatData* data = cat.GetProto();
    if (!data || !data->Sellable || !Find(cat.ID)) return; // a second tap finds it gone
    // Taken before RemoveCat, after which the cat may no longer be there to ask.
    const CellCoords cell{int(cat.Position.X), int(cat.Position.Y)};
    const Board::Act act(_agents.world.board);
    RemoveCat(cat);
    // The price is paid in the camp alone; elsewhere the cat just leaves.
    if (Service<Location>().IsCamp() && !data->SellCost.empty())
        WorldRewards::Instance().GiveAtOnce(ToStuffList(data->SellCost), RewardSource::SELL, nullptr,
                                            NearCell(cell));
}

// ---- Who is there

Cat* WorldCats::Find(std::int64_t id) const {
    const auto found = std::ranges::find(_cats, id, &Cat::Id);
    return found == _cats.end() ? nullptr : found->get();
}

std::vector<std::shared_ptr<CatCollectionItemData>>
WorldCats::GetCollectionItems(const std::vector<std::string>& excludeTags) const {
    std::vector<std::shared_ptr<CatCollectionItemData>> entries;
    // Cats come from the save, asleep or not. The excluded tags are held only against the board's
    // items, which must also be awake.
    for (const auto& [id, cat] : _agents.world.levelState.Cats)
        if (cat->GetProto()) entries.push_back(cat->GetCatCollectionItem());
    for (const BoardItem* item : _agents.world.board.Items()) {
        const bool counts =
            CatLoader::Instance().IsCatCollectionItem(item->Data->Type) && _agents.world.board.IsAwake(*item);
        if (counts && std::ranges::find_first_of(item->Data->Tags, excludeTags) == item->Data->Tags.end())
            entries.push_back(item->State->GetCatCollectionItem());
    }
    return entries;
}

Vec2 WorldCats::GetCellPosition(CellCoords cell, float jitter) const {
    const float range = jitter / UNITS_PER_CELL;
    // Braces fix the order of the two draws, first x and then y, so one seed gives one and the
    // same place.
    return MiddleOf(cell) + Vec2{_agents.random.Range(-range, range), _agents.random.Range(-range, range)};
}
Vec2 WorldCats::GetRandomPosition() const {
    const auto cells = GetRandomRevealedCells(_agents.world.board, 1);
    // With no revealed cell it is the top left corner.
    return cells.empty() ? Vec2{} : MiddleOf(cells[0]);
}
void WorldCats::PlaceCatAtItemPosition(const CatState& cat, ItemId item) {
    if (const BoardItem* found = _agents.world.board.Find(item)) PlaceCatAtCell(cat, found->Cell);
}
void WorldCats::PlaceCatAtCell(const CatState& state, CellCoords cell) {
    // Rows run downwards, so the cat stands at 0.85 of the cell's height, still inside it.
    constexpr float beforeTheDoor = 0.35f;
    if (Cat* cat = Find(state.ID)) cat->SetPlace(MiddleOf(cell) + Vec2{0, beforeTheDoor});
}

// ---- What the player asks for

// Best is one with free paws; among these the first that came. Nobody who is tired or on the way to bed.
Cat* WorldCats::GetCatToRequest() const {
    const auto busyness = [](Cat& cat) {
        // The larger of errand and reservations is taken, not their sum, since an errand may have
        // made the reservation. One who carries an item, is on an errand and holds one reservation
        // counts 1 + max(1, 1) = 2.
        return int(cat.state->HasItem()) + std::max(int(IsOnErrand(cat)), CatReservations(cat));
    };
    Cat* best = nullptr;
    int least = 0;
    for (const auto& cat : _cats) {
        const bool canCome = !cat->state->IsSleeping() && !cat->state->IsGoingToSleep() && !cat->held &&
                             !cat->isHidden && cat->behavior.Following() != TO_HOUSE_IDLE_EVENT_NAME;
        if (!canCome) continue;
        const int busy = busyness(*cat);
        if (!best || busy < least) {
            best = cat.get();
            least = busy;
        }
    }
    // Busy cats are chosen too if no freer one is there; null means that nobody at all can come.
    return best;
}

void WorldCats::Refuse(const std::string& key) {
    // Counted only while a level is in progress; the alert is shown in any case.
    if (const auto progress = Player().CurrentLevel()) ++progress->Run.NoCatErrorNum;
    Alert(key);
}

void WorldCats::RequestCollect(std::optional<CellCoords> cell) {
    Request(GO_COLLECT_EVENT_NAME, cell);
}
void WorldCats::RequestBuild(std::optional<CellCoords> cell) {
    Request(GO_BUILD_EVENT_NAME, cell);
}

void WorldCats::Request(std::string_view event, std::optional<CellCoords> cell) {
    // This is the state at the last count, corrected at once when a cat is added or wakes up.
    if (_allCatsSleep) return Refuse("all_cats_sleep");
    if (Cat* cat = GetCatToRequest()) {
        // Without a cell the event carries an empty value.
        cat->behavior.Send(event, cell ? BlackboardValue(*cell) : BlackboardValue());
        return;
    }
    Refuse("all_cats_busy");
    const BoardItem* item = cell ? _agents.world.board.ItemAt(*cell) : nullptr;
    // A refused collecting is noted as a wish; a refused building is not.
    if (event == GO_COLLECT_EVENT_NAME && item) Remember(item->Id);
}

void WorldCats::Remember(ItemId wish) {
    auto& wanted = _agents.world.collecting.WantedItems;
    // Each wish stands in the list once, in the order of asking.
    if (std::ranges::find(wanted, wish) == wanted.end()) wanted.push_back(wish);
}

void WorldCats::RequestGoFaster(std::int64_t cat) {
    SendEventToCat(cat, GO_FASTER_EVENT_NAME);
}
void WorldCats::SendEventToCat(std::int64_t id, std::string_view event, BlackboardValue value) {
    // An ID without a live cat is passed over in silence.
    if (Cat* cat = Find(id)) cat->behavior.Send(event, std::move(value));
}

// ---- Awake and asleep

int WorldCats::NotSleepingCatsCount() const {
    return int(std::ranges::count_if(_cats, [](const auto& cat) { return !cat->state->IsSleeping(); }));
}

void WorldCats::OnCatWakeUp(const CatState& state) {
    _allCatsSleep = false;
    Cat* cat = Find(state.ID);
    if (!cat) return;
    cat->isHidden = false;
    // Starts its behavior afresh, so that it does not go on with what it did in the house.
    cat->behavior.Reset(*cat);
}

// Whoever sleeps or wakes only marks the count as stale; here it is brought in order, once.
void WorldCats::CalcSleepingCats() {
    // Cleared before the work, not after: whoever is woken below marks it again, and the next
    // Update counts anew.
    _isCountStale = false;
    if (!_agents.houses.All().empty()) Player().WakeupAllCatsBacktime = _agents.houses.WakeupTimeOfAll();
    // With a cap of 5, seven awake cats send two to bed, and three awake let two out.
    const int awake = NotSleepingCatsCount();
    if (awake > _catActionsCap)
        TrySendSomeCatsInHouse(awake - _catActionsCap);
    else if (awake < _catActionsCap)
        TrySendSomeCatsOutOfHouse(_catActionsCap - awake);
    // Counted a second time, since cats may have been let out just now. A board without cats does
    // not count as asleep.
    const bool doAllSleep = !_cats.empty() && NotSleepingCatsCount() == 0;
    // Exchange gives the former value, so the alert comes once when the last one falls asleep and
    // not at each count.
    if (std::exchange(_allCatsSleep, doAllSleep) != doAllSleep && doAllSleep) Refuse("all_cats_sleep");
}

// New cats stay out as long as others can go. Nobody is disturbed for a bed that there is not, nor before
// what it carries or was asked for is done.
void WorldCats::TrySendSomeCatsInHouse(int count) {
    // Three too many with one free bed send only one.
    count = std::min(count, _agents.houses.GetFreeSpots());
    for (const bool isNew : {false, true})
        for (const auto& cat : _cats) {
            if (count <= 0) return;
            const bool canGo = !cat->held && !cat->state->IsSleeping() && !cat->state->IsGoingToSleep() &&
                               !cat->state->HasItem() && !IsOnErrand(*cat);
            if (cat->isNew != isNew || !canGo) continue;
            // One that is already on its way home counts as well, or another would be sent in its
            // place at the next count.
            --count;
            if (cat->behavior.Following() != TO_HOUSE_IDLE_EVENT_NAME)
                cat->behavior.Send(TO_HOUSE_IDLE_EVENT_NAME);
        }
}

void WorldCats::TrySendSomeCatsOutOfHouse(int count) {
    for (; count > 0; --count) {
        const CatHouse* house = _agents.houses.GetCatHouseWithIdleCat();
        if (!house) return;
        // Copied out, as the set it comes from changes below.
        const std::int64_t id = *house->state->IdleCatIDs.begin();
        // The temporary shared pointer keeps the cat's state alive throughout the call.
        if (const auto* cat = _agents.world.levelState.Cats.Find(id))
            _agents.houses.RemoveCat(*std::shared_ptr(*cat));
        // Taken off in either case; otherwise the next round could meet the same ID again.
        house->state->IdleCatIDs.TryRemove(id); // also one that has left the game
    }
}

void WorldCats::Update(float seconds) {
    // Until the wait is over nothing here moves, not even the count of sleepers; the frame that
    // ends it is still skipped.
    if (_untilStart > 0) {
        _untilStart -= seconds;
        return;
    }
    // Before the cats live, so that orders to go home or come out take effect in this same frame.
    if (_isCountStale) CalcSleepingCats();
    // By index: cats may bring new ones.
    for (std::size_t i = 0; i < _cats.size(); ++i) {
        Cat& cat = *_cats[i];
        if (Guard("WorldCats", [&] { cat.Live(seconds); })) continue;
        // Reached when Guard reports a failure: that cat begins anew, and the others still get
        // their turn.
        cat.behavior.Reset(cat);
    }
    // No cat's Live is running any more, so the removed ones can be destroyed.
    _gone.clear();
}

} // namespace Purrfold
