// Live indexes over the board: how many items of a name, tag or type there are, which cells are empty, which
// are dead. Quests, conditions and screens read them instead of walking the grid. Each tells "Update" when
// the act that changed it is done: who listens may act on the board himself.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Signal.h"

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace Purrfold {

class Board;
struct CollectionTypeData;
struct LevelItemData;

// Cells in the order in which they came, each once.
class CellList {
public:
    void Resize(int rowCount, std::size_t cellCount);
    bool Add(CellCoords cell); // false when it was there
    bool Remove(CellCoords cell);
    bool Contains(CellCoords cell) const { return _isIn[Place(cell)]; }
    const std::vector<CellCoords>& Cells() const { return _cells; }
    int Count() const { return int(_cells.size()); }

private:
    std::size_t Place(CellCoords cell) const { return std::size_t(cell.X * _rowCount + cell.Y); }

    std::vector<CellCoords> _cells;
    std::vector<bool> _isIn;
    int _rowCount = 0;
};

// The main cells of items by a key of theirs, such as the name or each tag.
class ItemIndex {
public:
    using KeysOf = std::function<std::vector<std::string>(const BoardItem&)>;
    explicit ItemIndex(KeysOf keysOf)
        : _keysOf(std::move(keysOf)) {}

    Signal<CellCoords> Update;

    int GetCount(std::string_view key) const { return int(Get(key).size()); }
    const std::vector<CellCoords>& Get(std::string_view key) const;
    const std::map<std::string, std::vector<CellCoords>, std::less<>>& All() const { return _cells; }

private:
    friend class BoardIndexes;
    bool Set(CellCoords cell, const BoardItem* item); // false when nothing changed

    KeysOf _keysOf;
    std::map<std::string, std::vector<CellCoords>, std::less<>> _cells;
    std::map<std::pair<int, int>, std::vector<std::string>> _keys; // what is known of a cell
};

class BoardIndexes {
public:
    explicit BoardIndexes(const Board& board);

    ItemIndex ItemsByName, ItemsByTag, ItemsByType;
    ItemIndex LevelItemsByTag; // only items that a level's end can give
    ItemIndex ItemsToMerge;    // those that are awake and can become more, by name
    ItemIndex ItemsForCats;    // by what a cat can do with them: one of the three below
    static constexpr std::string_view COLLECT = "collect", BUILD = "build", BREAK = "break";

    CellList EmptyFields;
    Signal<CellCoords> EmptyUpdate;

    CellList DeadFields, AliveFields;
    CellList BoundaryDeadFields; // dead cells beside living land
    Signal<CellCoords> DeadUpdate;

    // The items of these tags on the board, each kind once.
    std::vector<const ItemData*> GetUniqueItems(const std::vector<std::string>& tags) const;
    std::map<std::string, std::vector<const LevelItemData*>>
    GetAllUniqItems(const std::vector<std::string>& excludeTags = {}) const;
    // None unless there are at least three.
    const std::vector<CellCoords>* GetItemsToMerge(std::string_view name) const;
    const CellCoords* GetClusterCenterByItemName(std::string_view name) const;
    const CellCoords* GetNearestBoundaryField(CellCoords from) const; // super dead land cannot be healed so

private:
    friend class Board;
    enum class Land { Same, AllAlive };
    void Build();
    void UpdateItems(CellCoords cell);
    Land UpdateGround(CellCoords cell);
    void UpdateBoundary(CellCoords cell);
    bool IsBoundary(CellCoords cell) const;
    bool TellUpdate(); // one of those that wait; false: none

    const Board& _board;
    std::deque<std::pair<Signal<CellCoords>*, CellCoords>> _updates;
};

} // namespace Purrfold
