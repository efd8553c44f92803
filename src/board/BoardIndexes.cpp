/*
 * Keeps lists of item cells by key, and lists of empty, dead, living and boundary ground, in step
 * with the grid without walking it again. Build reads every cell once; after that UpdateItems and
 * UpdateGround each read one cell anew, correct the lists it belongs to and queue a signal where
 * an index changed. TellUpdate sends the queued signals one by one, apart from the change itself,
 * so listeners find the lists already corrected. The queries at the end read these lists and ask
 * the board only about the cells they name.
 */
#include "board/BoardIndexes.h"

#include "board/CellSearch.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/ItemParts.h"
#include "data/catalogue/SpeedLevelLoader.h"

#include <limits>

namespace Purrfold {

// The row count must be that of the board, because it turns a cell into its place in the flags:
// with 10 rows, cell (2, 3) is flag 23.
void CellList::Resize(int rowCount, std::size_t cellCount) {
    _rowCount = rowCount;
    _isIn.assign(cellCount, false);
    _cells.clear();
}
bool CellList::Add(CellCoords cell) {
    if (Contains(cell)) return false;
    _isIn[Place(cell)] = true;
    _cells.push_back(cell);
    return true;
}
// The flag is asked first, so the search below always finds the cell. Erasing keeps the others in
// their order.
bool CellList::Remove(CellCoords cell) {
    if (!Contains(cell)) return false;
    _isIn[Place(cell)] = false;
    _cells.erase(std::ranges::find(_cells, cell));
    return true;
}

// An unknown key gives one shared empty list, so the reference is valid either way. It shows the
// live list, which changes with the next Set.
const std::vector<CellCoords>& ItemIndex::Get(std::string_view key) const {
    static const std::vector<CellCoords> none;
    const auto found = _cells.find(key);
    return found == _cells.end() ? none : found->second;
}

// Compares the keys known for this cell with those of the item now on it; no item means no keys.
// If a cell goes from "a" to "b", it leaves the list of "a" and joins the end of the list of "b".
// A key whose last cell leaves stays in the map with an empty list.
bool ItemIndex::Set(CellCoords cell, const BoardItem* item) {
    const std::pair place(cell.X, cell.Y);
    const auto known = _keys.find(place);
    auto keys = item ? _keysOf(*item) : std::vector<std::string>();
    if (known == _keys.end() ? keys.empty() : known->second == keys) return false;
    if (known != _keys.end()) {
        for (const std::string& key : known->second)
            std::erase(_cells.find(key)->second, cell);
        _keys.erase(known);
    }
    for (const std::string& key : keys)
        _cells[key].push_back(cell);
    if (!keys.empty()) _keys[place] = std::move(keys);
    return true;
}

namespace {

using Keys = std::vector<std::string>;

// Sorted and without repeats: a tag named twice would enter the cell twice and count the item
// double. The tags b, a, b become a, b.
Keys TagsOf(const ItemData& data) {
    Keys tags = data.Tags;
    std::ranges::sort(tags);
    tags.erase(std::unique(tags.begin(), tags.end()), tags.end());
    return tags;
}

// One item can have several jobs at once, and then its cell stands under each of them.
Keys JobsOf(const ItemData& data) {
    Keys jobs;
    const ItemStoreSettings* store = ItemPartsLoader::Instance().Store(data.Name);
    if (data.CollectResult || (store && store->CollectByCat)) jobs.emplace_back(BoardIndexes::COLLECT);
    if (ItemLoader::Instance().Get(data.BuildItemName)) jobs.emplace_back(BoardIndexes::BUILD);
    if (data.CatBreakable && data.HealthPower > 0) jobs.emplace_back(BoardIndexes::BREAK);
    return jobs;
}

} // namespace

BoardIndexes::BoardIndexes(const Board& board)
    : ItemsByName([](const BoardItem& item) { return Keys{item.Name()}; })
    , ItemsByTag([](const BoardItem& item) { return TagsOf(*item.Data); })
    , ItemsByType([](const BoardItem& item) { return Keys{item.Data->GetTypeName()}; })
    , LevelItemsByTag([](const BoardItem& item) {
        const LevelItemData* levelItem = LevelItemLoader::Instance().Get(item.Name());
        const ItemData* named = levelItem ? levelItem->GetItem() : nullptr;
        return named ? TagsOf(*named) : Keys();
    })
    , ItemsToMerge([&board](const BoardItem& item) {
        // This key depends on the ground as well as on the item, so it can change while the same
        // item stays where it is.
        return item.Data->MergeResult && board.IsAwake(item) ? Keys{item.Name()} : Keys();
    })
    , ItemsForCats([](const BoardItem& item) { return JobsOf(*item.Data); })
    , _board(board) {}

void BoardIndexes::Build() {
    const std::size_t count = std::size_t(_board.ColumnCount()) * std::size_t(_board.RowCount());
    for (CellList* list : {&EmptyFields, &DeadFields, &AliveFields, &BoundaryDeadFields})
        list->Resize(_board.RowCount(), count);
    for (const CellCoords cell : _board.Cells()) {
        UpdateItems(cell);
        UpdateGround(cell);
    }
    _updates.clear(); // nobody listened
}

// The entry is copied and taken off the queue before anybody hears of it, because a listener may
// change the board and queue more.
bool BoardIndexes::TellUpdate() {
    if (_updates.empty()) return false;
    const auto [update, cell] = _updates.front();
    _updates.pop_front();
    (*update)(cell);
    return true;
}

void BoardIndexes::UpdateItems(CellCoords cell) {
    // An item of 2 by 2 cells is found on all four but entered only at its top left one; the other
    // three count as having none.
    const BoardItem* item = _board.ItemAt(cell);
    if (item && item->Cell != cell) item = nullptr; // counted where it begins
    if (ItemsToMerge.Set(cell, item)) _updates.emplace_back(&ItemsToMerge.Update, cell);
    // What lies on a cell that died stays counted.
    if (!_board.At(cell).CheckFlag(FieldStatus::ALIVE)) return;
    // An item on ground that is not alive yet enters these indexes with the first update after the
    // ground comes to life.
    for (ItemIndex* index : {&ItemsByTag, &ItemsByName, &ItemsByType, &LevelItemsByTag, &ItemsForCats})
        if (index->Set(cell, item)) _updates.emplace_back(&index->Update, cell);
}

// Each cell it has seen is in exactly one of DeadFields and AliveFields. AllAlive comes back only
// when this very cell was dead and was the last one, so a board that is built without dead land
// does not report it.
BoardIndexes::Land BoardIndexes::UpdateGround(CellCoords cell) {
    const FieldState& ground = _board.At(cell);
    if (ground.CheckFlag(FieldStatus::ALIVE)) {
        const bool isEmpty = ground.IsEmpty() && ground.IsRevealed();
        if (isEmpty ? EmptyFields.Add(cell) : EmptyFields.Remove(cell))
            _updates.emplace_back(&EmptyUpdate, cell);
    }
    const bool wasDead = DeadFields.Contains(cell);
    const bool isNew = ground.IsDead() ? DeadFields.Add(cell) : AliveFields.Add(cell);
    if (isNew) (ground.IsDead() ? AliveFields : DeadFields).Remove(cell);
    UpdateBoundary(cell);
    // Whether a neighbour is a boundary depends on this cell too. This runs even when the cell was
    // dead before and still is, since a lifted cloud also counts.
    ForNearestCells(_board, cell, {}, [&](CellCoords near) { UpdateBoundary(near); });
    if (isNew) _updates.emplace_back(&DeadUpdate, cell);
    return wasDead && isNew && DeadFields.Count() == 0 ? Land::AllAlive : Land::Same;
}

void BoardIndexes::UpdateBoundary(CellCoords cell) {
    if (IsBoundary(cell))
        BoundaryDeadFields.Add(cell);
    else
        BoundaryDeadFields.Remove(cell);
}

// A dead, uncovered cell is a boundary when at least one neighbour is living land without a cloud,
// has no status except perhaps BLOCKED, or is super dead while this one is not. So ordinary dead
// land beside super dead land counts, but not the other way round.
bool BoardIndexes::IsBoundary(CellCoords cell) const {
    const FieldState& ground = _board.At(cell);
    if (!ground.IsDead() || !ground.IsRevealed()) return false;
    bool isBoundary = false;
    ForNearestCells(_board, cell, {}, [&](CellCoords near) {
        const FieldState& other = _board.At(near);
        isBoundary = isBoundary || other.IsAliveAndNotCloud() ||
                     Without(other.Status(), FieldStatus::BLOCKED) == FieldStatus::NONE ||
                     (other.CheckFlag(FieldStatus::SUPER_DEAD) && !ground.CheckFlag(FieldStatus::SUPER_DEAD));
    });
    return isBoundary;
}

// Kinds are told apart by their catalogue record. An item with two of the wanted tags is met twice
// and listed once.
std::vector<const ItemData*> BoardIndexes::GetUniqueItems(const std::vector<std::string>& tags) const {
    std::vector<const ItemData*> kinds;
    for (const std::string& tag : tags)
        for (const CellCoords cell : ItemsByTag.Get(tag))
            if (const BoardItem* item = _board.ItemAt(cell))
                if (std::ranges::find(kinds, item->Data) == kinds.end()) kinds.push_back(item->Data);
    return kinds;
}

std::map<std::string, std::vector<const LevelItemData*>>
BoardIndexes::GetAllUniqItems(const std::vector<std::string>& excludeTags) const {
    std::map<std::string, std::vector<const LevelItemData*>> kinds;
    for (const auto& [tag, cells] : LevelItemsByTag.All()) {
        if (std::ranges::find(excludeTags, tag) != excludeTags.end()) continue;
        for (const CellCoords cell : cells) {
            const BoardItem* item = _board.ItemAt(cell);
            const LevelItemData* data = item ? LevelItemLoader::Instance().Get(item->Name()) : nullptr;
            if (!data) continue;
            // The entry is made only here, so a tag whose list has run empty does not appear in
            // the result.
            auto& ofTag = kinds[tag];
            if (std::ranges::find(ofTag, data) == ofTag.end()) ofTag.push_back(data);
        }
    }
    return kinds;
}

const std::vector<CellCoords>* BoardIndexes::GetItemsToMerge(std::string_view name) const {
    const auto& cells = ItemsToMerge.Get(name);
    // Two cells give null, three give the live list, which later updates change.
    return cells.size() > 2 ? &cells : nullptr;
}

namespace {

// From each column, or each row, to all cells together.
std::vector<int> SumDistances(const std::vector<CellCoords>& cells, int CellCoords::*axis, int length) {
    std::vector<int> counts(std::size_t(length), 0), sums;
    int sum = 0, passed = 0;
    for (const CellCoords& cell : cells) {
        ++counts[std::size_t(cell.*axis)];
        sum += cell.*axis;
    }
    // One step to the right adds 1 for each cell already passed and takes 1 off for each still
    // ahead. Cells in columns 0, 1 and 3 of 4 start with 0 + 1 + 3 = 4 and give 4, 3, 4, 5.
    for (const int count : counts) {
        sums.push_back(sum);
        passed += count;
        sum += passed - (int(cells.size()) - passed);
    }
    return sums;
}

} // namespace

// Picks the cell with the least sum of steps, across and down, to all the others. Columns and rows
// add up separately, so no pair of cells need be compared. On a tie the one listed first wins. The
// pointer leads into the index and must not be kept over a change of the board.
const CellCoords* BoardIndexes::GetClusterCenterByItemName(std::string_view name) const {
    const auto& cells = ItemsToMerge.Get(name);
    if (cells.empty()) return nullptr;
    const auto toColumns = SumDistances(cells, &CellCoords::X, _board.ColumnCount());
    const auto toRows = SumDistances(cells, &CellCoords::Y, _board.RowCount());
    return &*std::ranges::min_element(cells, {}, [&](const CellCoords& cell) {
        return toColumns[std::size_t(cell.X)] + toRows[std::size_t(cell.Y)];
    });
}

// Squared distances are enough for comparing: (3, 4) away is 25 and loses to (0, 4) with 16. On a
// tie the earlier one stays. Null when no cell qualifies; otherwise the pointer leads into the
// live list.
const CellCoords* BoardIndexes::GetNearestBoundaryField(CellCoords from) const {
    const CellCoords* nearest = nullptr;
    std::int64_t least = std::numeric_limits<std::int64_t>::max();
    for (const CellCoords& cell : BoundaryDeadFields.Cells()) {
        if (_board.At(cell).CheckFlag(FieldStatus::SUPER_DEAD)) continue;
        const std::int64_t x = from.X - cell.X, y = from.Y - cell.Y, distance = x * x + y * y;
        if (distance < least) {
            least = distance;
            nearest = &cell;
        }
    }
    return nearest;
}

} // namespace Purrfold
