// Finds the nearest cells: where something lands, where a cat walks, where an item is pushed to.
#pragma once

#include "board/Board.h"

#include <optional>

namespace Purrfold {

// Walks cells in growing rings around a rectangle, in an order that spreads evenly. Never ends by itself.
class GridSearcher {
public:
    GridSearcher(CellCoords topLeft, CellSize size)
        : _x(topLeft.X)
        , _y(topLeft.Y)
        , _size(size) {}

    int GetRange() const { return _range; }
    // One step of the walk, which visits a cell or none.
    std::optional<CellCoords> Search();

private:
    const int _x, _y;
    const CellSize _size;
    int _step = 1, _range = 0, _offset = 0, _widthStep = 0, _heightStep = 0;
};

using CellTest = std::function<bool(CellCoords)>;
constexpr int SEARCH_RANGE = 100;

// To the nearest cell of the source rectangle: the larger of the two differences.
int GetDistance(CellCoords from, CellCoords source, CellSize size = {});

// Usable cells that pass, nearest first, up to `count`.
std::vector<CellCoords> CollectNearestCells(const Board& board, CellCoords from, int count, int range,
                                            const CellTest& test = {}, CellSize source = {});
// Of these cells, say of an index, those that `CollectNearestCells` would find, in the same order.
std::vector<CellCoords> NearestOf(const Board& board, const std::vector<CellCoords>& cells, CellCoords from,
                                  int count, int range, const CellTest& test);
// Top left cells of places where something of this size fits.
std::vector<CellCoords> CollectNearestEmptyCells(const Board& board, CellCoords from, int count,
                                                 CellSize size = {}, int range = SEARCH_RANGE,
                                                 CellSize source = {});
// Whether all of these would find room, one after the other, each at the nearest place.
bool HasRoomForAll(const Board& board, CellCoords from, const std::vector<CellSize>& sizes,
                   int range = SEARCH_RANGE, CellSize source = {});
// The same question of a board that may look different: `emptyCells` are candidates in the order of the
// index.
std::vector<CellCoords> CollectNearestRoom(const Board& board, const std::vector<CellCoords>& emptyCells,
                                           const CellTest& isEmpty, CellCoords from, int count, CellSize size,
                                           int range = SEARCH_RANGE, CellSize source = {});

// The cells that share an edge with a rectangle, without its corners. Calls `visit(cell)` for each that
// exists.
template <class Visit> void ForNearestCells(const Board& board, CellCoords at, CellSize size, Visit visit) {
    const auto tell = [&](int x, int y) {
        if (const CellCoords cell{x, y}; board.IsCell(cell)) visit(cell);
    };
    for (int i = 0; i < size.Width; ++i) {
        tell(at.X + i, at.Y - 1);
        tell(at.X + i, at.Y + size.Height);
    }
    for (int j = 0; j < size.Height; ++j) {
        tell(at.X - 1, at.Y + j);
        tell(at.X + size.Width, at.Y + j);
    }
}

std::vector<CellCoords> GetNearestEmptyCells(const Board& board,
                                             CellCoords cell); // its free living neighbours
std::vector<CellCoords> GetRandomCells(std::vector<CellCoords> cells, int count);
std::optional<CellCoords> GetRandomField(const Board& board);
std::vector<CellCoords> GetRandomEmptyCells(const Board& board, int count);
std::vector<CellCoords> GetRandomRevealedCells(const Board& board, int count);

} // namespace Purrfold
