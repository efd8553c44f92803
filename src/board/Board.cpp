/*
 * Keeps the items and the ground of one level in step: which item covers which cell, what is
 * awake, reserved or alive, and the saved state beneath. Larger changes are made inside an act.
 * While it runs, callbacks, aims, cat power and events are queued; when the outermost act ends,
 * the queues are worked off until nothing is left, then a save is asked for and the events go out
 * together. The constructor leaves one act open, so what loading queues waits for Begin.
 */
#include "board/Board.h"

#include "board/GridLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/TerrainLoader.h"
#include "state/outside/Location.h"
#include "state/outside/ProgressSaver.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

const std::string& BoardItem::Name() const {
    return State->Name;
}
int BoardItem::Width() const {
    return Data->Width;
}
int BoardItem::Height() const {
    return Data->Height;
}

// ---- Building

Board::Board(std::string levelName, LevelJState& state)
    : Indexes(*this)
    , _levelName(std::move(levelName))
    , _state(state) {
    LoadedGrid grid = LoadGrid(_levelName, _state);
    _terrains = std::move(grid.Terrains);
    _strays = std::move(grid.Strays);
    _boughtGrey = std::move(grid.BoughtGrey);
    _covering.resize(_terrains.size());
    for (int y = 0; y < RowCount(); ++y)
        for (int x = 0; x < ColumnCount(); ++x)
            if (IsCell({x, y})) _cells.push_back({x, y});

    // Wake and Tell open acts of their own below. With this count held they are nested, so nothing
    // is worked off while the board is half built.
    ++_openActs; // until it begins
    for (const CellCoords cell : _cells) {
        const auto item = At(cell).Item();
        if (!item) continue;
        const ItemData& data = *item->GetProto();
        // An item 2 wide and 1 high on (3, 4) needs (3, 4) and (4, 4). Where two saved items
        // overlap, the one met first in the order of _cells keeps its place.
        const auto isFree = [&](int x, int y) { return IsCell({x, y}) && !_covering[Index({x, y})]; };
        bool fits = true;
        for (int x = 0; x < data.Width; ++x)
            for (int y = 0; y < data.Height; ++y)
                fits = fits && isFree(cell.X + x, cell.Y + y);
        if (fits) {
            Cover(Add(item), cell);
        } else {
            LogWarning("[Board] no place for " + item->Name + " on cell " + At(cell).Name());
            Ground(cell).SetItem(nullptr);
            // Only a registered item is kept as a stray; another is dropped with its cell's entry.
            if (item->IsRegistered()) _strays.push_back(item);
        }
    }
    // A second pass, since waking an item looks at the whole area it covers, which must be laid
    // out first.
    for (const CellCoords cell : _cells)
        Wake(cell);
    Indexes.Build();
}

// To be called once: it closes the act that the constructor opened, and so delivers what loading
// queued. _hasBegun is set before that, because Wake treats items differently from here on.
void Board::Begin() {
    _events.clear(); // nobody watched
    _hasBegun = true;
    EndAct();
}

Board::~Board() = default;

// ---- Questions

const FieldState* Board::Find(CellCoords cell) const {
    // The matrix may hold an entry with status NONE; that counts as no cell, just like a place
    // outside it.
    const FieldState* ground = _state.FieldMatrix.Find(cell.X, cell.Y);
    return ground && ground->Status() != FieldStatus::NONE ? ground : nullptr;
}
const FieldState& Board::At(CellCoords cell) const {
    if (const FieldState* ground = Find(cell)) return *ground;
    throw std::out_of_range("[Board] no cell at " + std::to_string(cell.X) + "_" + std::to_string(cell.Y));
}
FieldState& Board::Ground(CellCoords cell) {
    // The cast is allowed because the cells belong to _state, which is held as mutable. A missing
    // cell throws, as in At.
    return const_cast<FieldState&>(At(cell));
}

const std::string& Board::TerrainName(CellCoords cell) const {
    // Static, because a reference to it is returned.
    static const std::string none;
    return IsCell(cell) ? _terrains[Index(cell)] : none;
}
const TerrainData* Board::Terrain(CellCoords cell) const {
    return TerrainLoader::Instance().Get(TerrainName(cell));
}

bool Board::IsUsable(CellCoords cell) const {
    const FieldState* ground = Find(cell);
    return ground && !HasAny(ground->Status(), FieldStatus::CLOUD | FieldStatus::BLOCKED);
}
bool Board::IsActive(CellCoords cell) const {
    return IsUsable(cell) && At(cell).CheckFlag(FieldStatus::ALIVE);
}

int Board::CountLand() const {
    return int(std::ranges::count_if(_cells, [this](CellCoords cell) { return IsActive(cell); }));
}
// Empty means active, without a key, and neither covered nor reserved. The passing item does not
// stand in its own way: one that is 2 wide can move a single cell to the side although it still
// covers half of its goal.
bool Board::IsEmpty(CellCoords cell, ItemId passing) const {
    if (!IsActive(cell) || !At(cell).KeyItem().empty()) return false;
    if (const BoardItem* item = _covering[Index(cell)]) return item->Id == passing;
    return !_reservations.contains(Index(cell));
}

const BoardItem* Board::ItemAt(CellCoords cell) const {
    return IsCell(cell) ? _covering[Index(cell)] : nullptr;
}
const BoardItem* Board::Find(ItemId item) const {
    const auto found = _items.find(item);
    return found == _items.end() ? nullptr : found->second.get();
}
// Compares by identity, not by name or content, and walks through the items to do so.
const BoardItem* Board::Find(const ItemState& state) const {
    for (const auto& [id, item] : _items)
        if (item->State.get() == &state) return item.get();
    return nullptr;
}
std::vector<const BoardItem*> Board::Items() const {
    std::vector<const BoardItem*> items;
    // An item of several cells is listed once, at its own cell, and the list follows the order of
    // _cells.
    for (const CellCoords cell : _cells)
        if (const BoardItem* item = ItemAt(cell); item && item->Cell == cell) items.push_back(item);
    return items;
}
// The item's Cell is the corner with the lowest x and y; the area grows from there.
std::vector<CellCoords> Board::CellsUnder(const BoardItem& item) const {
    std::vector<CellCoords> cells;
    for (int x = 0; x < item.Width(); ++x)
        for (int y = 0; y < item.Height(); ++y)
            cells.push_back({item.Cell.X + x, item.Cell.Y + y});
    return cells;
}
// One cell under a cloud, blocked or not alive keeps the whole item asleep.
bool Board::IsAwake(const BoardItem& item) const {
    return CheckArea(item.Cell, {item.Width(), item.Height()},
                     [&](CellCoords cell) { return IsActive(cell); });
}

// ---- Items

std::shared_ptr<ItemState> Board::NewItem(const ItemData& data, int amount) {
    return std::make_shared<ItemState>(data.Name, data.Durability, amount, data.HealthPower);
}

BoardItem& Board::Add(std::shared_ptr<ItemState> state) {
    auto item = std::make_unique<BoardItem>();
    // Numbers only go up, so an identifier still waiting in a queue after its item is gone finds
    // nothing, rather than another item.
    item->Id = ItemId(++_lastItem);
    item->Data = state->GetProto();
    item->State = std::move(state);
    // std::move is only a cast here; the item is taken over by the assignment, after its Id has
    // been read as the key.
    return *(_items[item->Id] = std::move(item));
}

void Board::Cover(BoardItem& item, CellCoords cell) {
    // Set first, as CellsUnder starts from it.
    item.Cell = cell;
    for (const CellCoords under : CellsUnder(item)) {
        _covering[Index(under)] = &item;
        // The item itself is stored on its own cell only; the others hold a reserve that points to
        // the same state.
        if (under != cell) Ground(under).ItemReserve = std::make_shared<ItemReserveState>(item.State);
    }
    if (Ground(cell).Item() != item.State) Ground(cell).SetItem(item.State);
}

// Works from the item's present Cell, so it must run before Cover gives it another.
void Board::Uncover(const BoardItem& item) {
    for (const CellCoords under : CellsUnder(item)) {
        _covering[Index(under)] = nullptr;
        Ground(under).ItemReserve = nullptr;
    }
    Ground(item.Cell).SetItem(nullptr);
    Ground(item.Cell).Released = true; // else the table would put another one there
}

ItemId Board::Place(std::shared_ptr<ItemState> state, CellCoords cell) {
    const Act act(*this);
    const ItemData* data = state->GetProto();
    if (!data ||
        !CheckArea(cell, {data->Width, data->Height}, [&](CellCoords under) { return IsEmpty(under); }))
        throw std::logic_error("[Board] " + state->Name + " does not fit on " + std::to_string(cell.X) + "_" +
                               std::to_string(cell.Y));
    // Asked before Register, which would make the answer false.
    const bool isNew = !state->IsRegistered();
    if (isNew) Register(state);
    BoardItem& item = Add(std::move(state));
    Cover(item, cell);
    for (const CellCoords under : CellsUnder(item))
        Changed(under);
    if (isNew) _added.push_back(item.Id);
    if (IsAwake(item)) _awake.emplace_back(item.Id, Awakening::AsItWas);
    return item.Id;
}

void Board::Register(const std::shared_ptr<ItemState>& item) {
    const ItemData& data = *item->GetProto();
    StateFactory::RegisterState(item, _state.Items);
    // Only gathered here; FinishSomething hands over the sum.
    if (Service<Location>().IsSpecialLevel()) _catPowerChange += data.CatPower;
    ProgressAim("item", {item->Name});
    ProgressAim("item_tag", {data.Tags});
}

// For an item that goes straight into the hand: it is registered and reported as added, but gets
// no place in _items and covers no cell. The given cell only tells where it came from.
void Board::TakeUp(std::shared_ptr<ItemState> item, CellCoords from) {
    const Act act(*this);
    Register(item);
    BoardItem held;
    held.Data = item->GetProto();
    held.State = std::move(item);
    held.Cell = from;
    _takenUp.push_back(std::move(held));
}

void Board::Rearrange(const std::vector<Relocation>& moves) {
    const Act act(*this);
    std::vector<CellCoords> touched;
    const auto touch = [&](const BoardItem& item) {
        const auto cells = CellsUnder(item);
        touched.insert(touched.end(), cells.begin(), cells.end());
    };
    // All items are lifted before one is laid down. If two swap places and each were moved in
    // turn, lifting the second would wipe the cells the first had just covered. Whether the goals
    // are free is not checked here.
    for (const auto& [item, to] : moves) {
        touch(*_items.at(item));
        Uncover(*_items.at(item));
    }
    for (const auto& [id, to] : moves) {
        BoardItem& item = *_items.at(id);
        Cover(item, to);
        touch(item);
        if (IsAwake(item)) _awake.emplace_back(id, Awakening::AsItWas); // its waits begin anew
    }
    // Both old and new cells are reported, and only once all items lie where they belong.
    for (const CellCoords cell : touched)
        Changed(cell);
}

std::shared_ptr<ItemState> Board::Remove(ItemId id, ItemRemoveSource source) {
    const auto found = _items.find(id);
    if (found == _items.end()) return nullptr;
    const Act act(*this);
    const auto item = std::move(found->second);
    _items.erase(found);
    // Must be read before Uncover, which sets Released on this cell. It tells whether the item's
    // cat power was ever added, and so whether it has to be taken off below.
    const bool hasCounted = Ground(item->Cell).Released;
    Uncover(*item);
    for (const CellCoords cell : CellsUnder(*item))
        Changed(cell);

    const auto report = [&](std::string code) {
        ProgressAim(code, {item->Name()});
        ProgressAim(code + "_tag", {item->Data->Tags});
    };
    switch (source) {
    case ItemRemoveSource::TIMEOUT:
        report("die_timeout");
        break;
    case ItemRemoveSource::DEADMERGE:
        report("die_dead_merge");
        break;
    case ItemRemoveSource::COLLECT:
    case ItemRemoveSource::DESTROYBYCAT:
    case ItemRemoveSource::DESTROYBYENEMY:
        report("die_collect");
        break;
    default:
        break;
    }
    // For the two kinds of merge no ItemRemoved is sent from here.
    if (source != ItemRemoveSource::MERGE && source != ItemRemoveSource::DEADMERGE)
        Tell(ItemRemoved{id, item->Name(), item->Cell, source});
    OnItemRemoved(*item, source);
    // A bubbled item leaves the board but stays registered, and its cat power stays counted.
    if (source == ItemRemoveSource::BUBBLED) return item->State;
    // As ItemState::ProceedRemove, but cat power changes once for the whole act: each change saves the game,
    // and no save may see half of it.
    if (!item->State->IsRegistered()) return item->State;
    if (hasCounted && Service<Location>().IsSpecialLevel()) _catPowerChange -= item->Data->CatPower;
    _state.Items.Remove(std::exchange(item->State->ID, 0));
    return item->State;
}

// The identifier must be known, or at() throws. SetUser and SetWorker let an unknown one pass.
void Board::Fill(ItemId id, int amount) {
    const BoardItem& item = *_items.at(id);
    item.State->Amount += amount;
    ++_revision;
    Tell(ItemFilled{id, item.Cell, amount});
}
void Board::SetUser(ItemId item, ItemUser user) {
    const auto found = _items.find(item);
    if (found == _items.end() || found->second->User == user) return;
    found->second->User = user;
    // No act is opened here; the next one to end sees the new revision and asks for a save.
    ++_revision;
}
void Board::SetWorker(ItemId item, ItemJob job, std::int64_t unit) {
    if (const auto found = _items.find(item); found != _items.end())
        found->second->Workers[std::size_t(job)] = unit;
}

bool Board::Reserve(CellCoords cell, std::shared_ptr<ItemState> item, std::function<void()> onCancelled) {
    if (!IsEmpty(cell)) return false;
    Ground(cell).ItemReserve = std::make_shared<ItemReserveState>(std::move(item));
    _reservations[Index(cell)] = std::move(onCancelled);
    Changed(cell);
    return true;
}

void Board::CancelReserve(CellCoords cell) {
    const auto found = IsCell(cell) ? _reservations.find(Index(cell)) : _reservations.end();
    if (found == _reservations.end()) return;
    const Act act(*this);
    // Queued rather than called, so its owner hears of it when the cell is free again and may
    // reserve anew. An empty function is left out, as calling it would throw.
    if (found->second) _cancelled.push_back(std::move(found->second));
    _reservations.erase(found);
    Ground(cell).ItemReserve = nullptr;
    Changed(cell);
}

// ---- Ground

void Board::SetAlive(CellCoords cell) {
    const Act act(*this);
    // The flag comes before Wake, which asks whether the cell is active.
    Ground(cell).AddFlag(FieldStatus::ALIVE);
    Wake(cell);
    Changed(cell);
}
void Board::SetDeadCount(CellCoords cell, int pointsLeft) {
    Ground(cell).SetDeadCount(pointsLeft);
    ++_revision;
}
void Board::SetDead(CellCoords cell, int deadCount) {
    const Act act(*this);
    FieldState& ground = Ground(cell);
    ground.DeadMax = deadCount;
    ground.SetDeadCount(deadCount);
    ground.AddFlag(FieldStatus::DEAD);
    Changed(cell);
    Tell(LandDied{cell});
}
void Board::OpenCloud(CellCoords cell) {
    const Act act(*this);
    FieldState& ground = Ground(cell);
    ground.Preset = ground.CloudPower = ground.KeyCloudGroup = 0;
    ground.RemoveFlag(FieldStatus::CLOUD);
    Wake(cell);
    Changed(cell);
}
void Board::ClearKey(CellCoords cell) {
    Ground(cell).SetKeyItem("", 0);
    Ground(cell).Changed = true;
    Changed(cell);
}

void Board::Renew(CellCoords cell) {
    const Act act(*this);
    // The whole item starts anew, whichever of its cells was given.
    if (const BoardItem* item = ItemAt(cell)) _awake.emplace_back(item->Id, Awakening::Anew);
}

// What lies in the open for the first time begins to count; nothing counts twice.
void Board::Wake(CellCoords cell) {
    BoardItem* item = _covering[Index(cell)];
    if (!item) {
        if (IsActive(cell)) Ground(cell).Released = true;
        return;
    }
    // Saved as soon as its own cell lives: from then on the table brings it no more.
    if (!item->State->IsRegistered() && At(item->Cell).CheckFlag(FieldStatus::ALIVE)) {
        StateFactory::RegisterState(item->State, _state.Items);
        Ground(item->Cell).SetItem(item->State); // by its new identifier
    }
    if (!IsAwake(*item)) return;
    // exchange returns the old value, so isFirst is true only if the item's cell had not been
    // released before.
    const bool isFirst = !std::exchange(Ground(item->Cell).Released, true);
    for (const CellCoords under : CellsUnder(*item))
        Ground(under).Released = true;
    Tell(ItemWoke{item->Id, item->Cell});
    // An item that was already out when the level was loaded goes on as it was. One that wakes for
    // the first time, or after Begin, starts anew.
    _awake.emplace_back(item->Id, isFirst || _hasBegun ? Awakening::Anew : Awakening::AsItWas);
    if (!isFirst) return;
    if (Service<Location>().IsSpecialLevel()) _catPowerChange += item->Data->CatPower;
    _added.push_back(item->Id);
}

void Board::Changed(CellCoords cell) {
    const Act act(*this);
    ++_revision;
    Indexes.UpdateItems(cell);
    // A change under one part of a large item also concerns the entry at the item's own cell.
    if (const BoardItem* item = _covering[Index(cell)]; item && item->Cell != cell)
        Indexes.UpdateItems(item->Cell);
    if (Indexes.UpdateGround(cell) == BoardIndexes::Land::AllAlive) {
        ProgressAim("heal_all");
        Tell(AllLandAlive{});
    }
}

// ---- Telling

void Board::Tell(BoardEvent event) {
    // Outside an act this one is the outermost, so the event goes out as soon as it closes; inside
    // one it waits with the others.
    const Act act(*this);
    _events.push_back(std::move(event));
}
void Board::ProgressAim(std::string code, AimParameters parameters) {
    const Act act(*this);
    _aims.emplace_back(std::move(code), std::move(parameters));
}

// Does one piece of work per call and returns false when none is left. The queues are looked
// through from the top each time, so whatever a callback adds to an earlier queue comes before the
// rest. Each entry is taken out before it is handled, so one that throws is not tried again.
bool Board::FinishSomething() {
    if (!_cancelled.empty()) {
        const auto tell = std::move(_cancelled.front());
        _cancelled.pop_front();
        tell();
    } else if (!_added.empty()) {
        const ItemId id = _added.front();
        _added.pop_front();
        // The item may have been removed since it was queued.
        if (const BoardItem* item = Find(id)) OnItemAdded(*item);
    } else if (!_takenUp.empty()) {
        const BoardItem held = std::move(_takenUp.front());
        _takenUp.pop_front();
        OnItemAdded(held);
    } else if (!_awake.empty()) {
        const auto [id, awakening] = _awake.front();
        _awake.pop_front();
        // A copy: the first who hears of it may use it up.
        if (const BoardItem* item = Find(id); item && IsAwake(*item))
            OnItemAwake(BoardItem(*item), awakening);
    } else if (!_aims.empty()) {
        const auto [code, parameters] = std::move(_aims.front());
        _aims.pop_front();
        Service<QuestReports>().ProgressAim(code, parameters);
    } else if (Indexes.TellUpdate()) {
        // more may wait
    } else if (_catPowerChange != 0) {
        // Comes last, when the other queues are empty. Gains and losses of one act are summed: +5
        // and -5 lead to no call. The sum is cleared before the call, so a change made during it
        // is gathered afresh.
        Player().IncreaseCatPower(std::exchange(_catPowerChange, 0));
    } else {
        return false;
    }
    return true;
}

void Board::EndAct() {
    // With the count still at 1, acts opened by the work below reach 2 and return without starting
    // this loop again.
    if (_openActs == 1) {
        // The act stays open: what follows from it belongs to it.
        for (bool goesOn = true; goesOn;)
            if (!Guard("Board", [&] { goesOn = FinishSomething(); })) goesOn = true;
    }
    if (--_openActs > 0) return;
    // exchange gives the revision of the last request: if that was 7 and now it is 9, a save is
    // asked for and 9 is remembered.
    if (std::exchange(_askedRevision, _revision) != _revision || !_events.empty())
        Service<ProgressSaver>().Ask();
    // The list is emptied before the listeners are called, so an act that one of them starts
    // collects its own events.
    if (!_events.empty()) Happened(std::exchange(_events, {}));
}

} // namespace Purrfold
