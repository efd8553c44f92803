// The grid of cells: what lies where, what lives and what is hidden. Knows nothing of how it looks.
//
// Cells are counted from the top left. Everything that changes goes straight into the saved state; who
// changes more than one thing opens an Act around it, and when the outermost act ends all of it is told at
// once.
#pragma once

#include "board/BoardEvents.h"
#include "board/BoardIndexes.h"
#include "state/board/LevelJState.h"
#include "state/outside/QuestReports.h"

#include <deque>
#include <functional>
#include <unordered_map>
#include <utility>

namespace Purrfold {

struct TerrainData;

// Why an item can be used from now on: it was put there, or its ground came to life and its time begins anew.
enum class Awakening { AsItWas, Anew };

struct CellSize {
    int Width = 1, Height = 1;
};

class Board {
public:
    // Builds the board from its grid table and from what is saved of it. Throws when there is no such table.
    Board(std::string levelName, LevelJState& state);
    ~Board();
    // Everybody listens: what the board begins with starts to count.
    void Begin();

    Signal<const BoardEvents&> Happened;

    // ---- Cells

    int ColumnCount() const { return _state.FieldMatrix.Width(); }
    int RowCount() const { return _state.FieldMatrix.Height(); }
    bool IsCell(CellCoords cell) const { return Find(cell) != nullptr; }
    const FieldState* Find(CellCoords cell) const; // none where there is no ground
    const FieldState& At(CellCoords cell) const;   // throws there
    const std::string& TerrainName(CellCoords cell) const;
    const TerrainData* Terrain(CellCoords cell) const; // none where there is no ground
    // By the way in which the view lays out the grid: every cell, row by row.
    const std::vector<CellCoords>& Cells() const { return _cells; }

    bool IsUsable(CellCoords cell) const; // neither clouded nor blocked; it may be dead
    bool IsActive(CellCoords cell) const; // alive, too
    int CountLand() const;                // all active cells, free or not
    // Active and free, or taken by `passing` alone.
    bool IsEmpty(CellCoords cell, ItemId passing = ItemId::None) const;
    // Whether every cell of the rectangle is usable and passes.
    template <class Test> bool CheckArea(CellCoords topLeft, CellSize size, Test test) const {
        for (int x = 0; x < size.Width; ++x)
            for (int y = 0; y < size.Height; ++y)
                if (const CellCoords cell{topLeft.X + x, topLeft.Y + y}; !IsUsable(cell) || !test(cell))
                    return false;
        return true;
    }

    // ---- Items

    const BoardItem* ItemAt(CellCoords cell) const; // on any of its cells; none, too, where there is no cell
    const BoardItem* Find(ItemId item) const;
    const BoardItem* Find(const ItemState& item) const;
    std::vector<const BoardItem*> Items() const; // row by row
    bool IsAwake(const BoardItem& item) const;   // all ground under it is active
    std::vector<CellCoords> CellsUnder(const BoardItem& item) const;

    // ---- Changes. Each commits at once.

    static std::shared_ptr<ItemState> NewItem(const ItemData& data, int amount = 0);
    // The cells must be empty. `ItemAppeared` is the caller's to tell: he knows where it comes from.
    ItemId Place(std::shared_ptr<ItemState> state, CellCoords cell);
    // All at once, so that items may take each other's places. In the end no two may share a cell.
    struct Relocation {
        ItemId item;
        CellCoords to;
    };
    void Rearrange(const std::vector<Relocation>& moves);
    // Takes it off its cells; none when that happened before. Its record goes, too, unless it was put into a
    // bubble. Merged items are the merge's to tell.
    std::shared_ptr<ItemState> Remove(ItemId item, ItemRemoveSource source);
    void Fill(ItemId item, int amount); // on top of what it holds
    void SetUser(ItemId item, ItemUser user);
    void SetWorker(ItemId item, ItemJob job, std::int64_t unit);
    // Somebody holds this new thing: it is saved and counts, but lies nowhere yet.
    void TakeUp(std::shared_ptr<ItemState> item, CellCoords from);

    // Keeps an empty cell free for something that is on its way. `onCancelled` is told when it is needed
    // otherwise.
    bool Reserve(CellCoords cell, std::shared_ptr<ItemState> item, std::function<void()> onCancelled = {});
    void CancelReserve(CellCoords cell);

    // The ground. Items wake when everything below them is alive and uncovered.
    void SetAlive(CellCoords cell);
    void SetDeadCount(CellCoords cell, int pointsLeft);
    void SetDead(CellCoords cell, int deadCount);
    void OpenCloud(CellCoords cell);
    void ClearKey(CellCoords cell);
    // What lies there begins its time anew, when it is awake.
    void Renew(CellCoords cell);

    // ---- Telling

    class Act {
    public:
        explicit Act(Board& board)
            : _board(board) {
            ++_board._openActs;
        }
        ~Act() { _board.EndAct(); }
        Act(const Act&) = delete;
        Act& operator=(const Act&) = delete;

    private:
        Board& _board;
    };
    void Tell(BoardEvent event);
    // Quests hear of it when the act is done: what they give must find the board in order.
    void ProgressAim(std::string code, AimParameters parameters = {});

    const std::string& LevelName() const { return _levelName; }
    LevelJState& State() const { return _state; }

    std::int64_t Revision() const { return _revision; } // another one after each change
    // Saved items whose ground the table has taken away.
    std::vector<std::shared_ptr<ItemState>> TakeStrays() { return std::exchange(_strays, {}); }
    std::vector<CellCoords> TakeBoughtGrey() { return std::exchange(_boughtGrey, {}); } // see LoadedGrid

    BoardIndexes Indexes;
    // An item began to count: made by play, or woken for the first time. Told when the act is done.
    Signal<const BoardItem&> OnItemAdded;
    Signal<const BoardItem&, ItemRemoveSource> OnItemRemoved;
    // It lies in the open. Every item that does is told once the board begins.
    Signal<const BoardItem&, Awakening> OnItemAwake;

private:
    friend class Act;
    std::size_t Index(CellCoords cell) const { return std::size_t(cell.X * RowCount() + cell.Y); }
    FieldState& Ground(CellCoords cell);
    BoardItem& Add(std::shared_ptr<ItemState> state);
    void Cover(BoardItem& item, CellCoords cell);
    void Uncover(const BoardItem& item);
    void Wake(CellCoords cell);
    void Changed(CellCoords cell);
    void Register(const std::shared_ptr<ItemState>& item);
    void EndAct();
    bool FinishSomething();

    std::string _levelName;
    LevelJState& _state;
    std::vector<CellCoords> _cells;
    std::vector<std::string> _terrains;
    std::vector<BoardItem*> _covering; // by cell
    std::unordered_map<ItemId, std::unique_ptr<BoardItem>> _items;
    std::unordered_map<std::size_t, std::function<void()>> _reservations; // what their cancelling tells
    std::vector<std::shared_ptr<ItemState>> _strays;
    std::vector<CellCoords> _boughtGrey;
    std::uint32_t _lastItem = 0;
    std::int64_t _revision = 0, _askedRevision = 0; // the latter is on its way to the disk
    bool _hasBegun = false;

    int _openActs = 0;
    BoardEvents _events;
    // What the outermost act does last.
    std::deque<std::function<void()>> _cancelled; // reservations
    std::deque<ItemId> _added;
    std::deque<BoardItem> _takenUp;
    std::deque<std::pair<ItemId, Awakening>> _awake;
    std::deque<std::pair<std::string, AimParameters>> _aims;
    int _catPowerChange = 0;
};

} // namespace Purrfold
