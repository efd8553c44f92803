/*
 * Answers where the nearest or a random suitable cell lies. GridSearcher hands out one step of its
 * walk per call, and CollectNearestCells drives it until enough cells pass or the range is left;
 * NearestOf reaches the same order by sorting a given list. Room for larger things goes through
 * CollectNearestRoom, which picks the walk or the list by the number of empty cells. HasRoomForAll
 * calls it once per size and keeps its own record of the cells already given away. None of this
 * changes the board.
 */
#include "board/CellSearch.h"

#include "engine/base/Random.h"

#include <set>
#include <tuple>

namespace Purrfold {

// Each side of a ring is visited from its middle outwards, one cell to either hand: right, below, left,
// above.
std::optional<CellCoords> GridSearcher::Search() {
    // Offset 0 is the middle of a side, and an offset equal to the range is a corner that the
    // neighbouring side covers. In both cases a twin would repeat a cell, so the even steps yield
    // nothing. In ring 2 around a single cell, offset 0 gives 4 cells, offset 1 gives 8 and offset
    // 2 gives the 4 corners, 16 in all.
    const bool hasTwin = _offset > 0 && _offset < _range;
    const auto twin = [&](int x, int y) { return hasTwin ? std::optional(CellCoords{x, y}) : std::nullopt; };
    // Taken before the switch moves the width and height steps on, so that a call returns the cell
    // of the step it came in with.
    const int x = _x + _widthStep, y = _y + _heightStep;
    switch (_step) {
    case 1:
        if (_heightStep + 1 < _size.Height)
            ++_heightStep;
        else
            _step = 2;
        return CellCoords{x + _range, y - _offset};
    case 2:
        _step = 3;
        return twin(x + _range, y + _offset);
    case 3:
        if (_widthStep + 1 < _size.Width)
            ++_widthStep;
        else
            _step = 4;
        return CellCoords{x + _offset, y + _range};
    case 4:
        _step = 5;
        return twin(x - _offset, y + _range);
    case 5:
        if (_heightStep > 0)
            --_heightStep;
        else
            _step = 6;
        return CellCoords{x - _range, y + _offset};
    case 6:
        _step = 7;
        return twin(x - _range, y - _offset);
    case 7:
        if (_widthStep > 0)
            --_widthStep;
        else
            _step = 8;
        return CellCoords{x - _offset, y - _range};
    case 8:
        _step = 9;
        return twin(x + _offset, y - _range);
    default:
        _step = 1;
        // The ring is done once the offset has passed the corner. Ring 0 around a single cell
        // yields that cell from all four sides, so callers must drop repeats themselves.
        if (++_offset > _range) {
            ++_range;
            _offset = 0;
        }
        return std::nullopt;
    }
}

int GetDistance(CellCoords from, CellCoords source, CellSize size) {
    // A cell beyond the right or lower edge is measured from that edge and not from the top left
    // corner: with source.X 4, width 3 and from.X 10, the source moves to 6 and the difference is
    // 4.
    if (source.X < from.X) source.X += size.Width - 1;
    if (source.Y < from.Y) source.Y += size.Height - 1;
    return std::max(std::abs(source.X - from.X), std::abs(source.Y - from.Y));
}

std::vector<CellCoords> CollectNearestCells(const Board& board, CellCoords from, int count, int range,
                                            const CellTest& test, CellSize source) {
    // Rings behind the whole board are empty.
    const int farthest = std::max({from.X, from.Y, board.ColumnCount() - from.X, board.RowCount() - from.Y}) +
                         std::max(source.Width, source.Height);
    // The searcher has no end of its own, so this cap is what stops the loop early when too few
    // cells pass. From (2, 3) on a board of 10 by 8 with a source of 1 by 1, farthest is 8 + 1 =
    // 9, and a range of 100 shrinks to 9.
    range = std::min(range, farthest);
    std::vector<CellCoords> found;
    GridSearcher searcher(from, source);
    while (int(found.size()) < count && searcher.GetRange() <= range) {
        const auto cell = searcher.Search();
        // Rings reach past the edges of the board and may repeat a cell, so both cases are dropped
        // before the test. The test sees usable cells only, but it may be asked again about one it
        // has refused.
        if (!cell || !board.IsUsable(*cell) || std::ranges::find(found, *cell) != found.end()) continue;
        if (!test || test(*cell)) found.push_back(*cell);
    }
    return found;
}

namespace {

// The place of a cell in the searcher's walk around another one.
std::tuple<int, int, int> OrderInWalk(CellCoords from, CellCoords cell) {
    // The key is ring, offset and step, as GridSearcher counts them around a single cell. The cell
    // 2 to the right and 1 up gets {2, 1, 1} and comes before the one 1 to the left and 2 down,
    // which gets {2, 1, 4}. A change to the order of steps in Search has to be repeated here.
    const int x = cell.X - from.X, y = cell.Y - from.Y;
    const int ring = std::max(std::abs(x), std::abs(y));
    const bool isCorner = std::abs(x) == std::abs(y);
    // Corners take the odd steps, because the twin steps skip them. The start cell lands here too,
    // as {0, 0, 7}, alone in its ring.
    if (isCorner) return {ring, ring, x > 0 ? (y < 0 ? 1 : 3) : (y > 0 ? 5 : 7)};
    if (x == ring) return {ring, std::abs(y), y <= 0 ? 1 : 2};
    if (y == ring) return {ring, std::abs(x), x >= 0 ? 3 : 4};
    if (x == -ring) return {ring, std::abs(y), y >= 0 ? 5 : 6};
    return {ring, std::abs(x), x <= 0 ? 7 : 8};
}

} // namespace

std::vector<CellCoords> NearestOf(const Board& board, const std::vector<CellCoords>& cells, CellCoords from,
                                  int count, int range, const CellTest& test) {
    std::vector<CellCoords> found;
    // The test is called unasked, so unlike in CollectNearestCells it must not be empty.
    for (const CellCoords cell : cells)
        if (GetDistance(cell, from) <= range && board.IsUsable(cell) && test(cell)) found.push_back(cell);
    // Different cells have different keys, so a plain sort gives a fixed order. It must come
    // before the cut, which would otherwise drop nearer cells.
    std::ranges::sort(found, {}, [&](CellCoords cell) { return OrderInWalk(from, cell); });
    if (int(found.size()) > count) found.resize(std::size_t(std::max(count, 0)));
    return found;
}

std::vector<CellCoords> CollectNearestRoom(const Board& board, const std::vector<CellCoords>& emptyCells,
                                           const CellTest& isEmpty, CellCoords from, int count, CellSize size,
                                           int range, CellSize source) {
    // On a nearly full board it is quicker to go through what is left.
    constexpr std::size_t MAX_EMPTY_CELLS_TO_SEARCH_BY_STATISTICS = 64;
    const auto fits = [&](CellCoords cell) { return board.CheckArea(cell, size, isEmpty); };
    if (emptyCells.size() > MAX_EMPTY_CELLS_TO_SEARCH_BY_STATISTICS)
        return CollectNearestCells(board, from, count, range, fits, source);
    std::vector<CellCoords> found;
    for (const CellCoords cell : emptyCells)
        if (GetDistance(cell, from, source) <= range && fits(cell)) found.push_back(cell);
    // Places at equal distance keep their order from emptyCells here, while the walk orders them
    // by offset and side. Which of them comes first therefore depends on the branch taken.
    std::ranges::stable_sort(found, {}, [&](CellCoords cell) { return GetDistance(cell, from, source); });
    if (int(found.size()) > count) found.resize(std::size_t(std::max(count, 0)));
    return found;
}

std::vector<CellCoords> CollectNearestEmptyCells(const Board& board, CellCoords from, int count,
                                                 CellSize size, int range, CellSize source) {
    return CollectNearestRoom(
        board, board.Indexes.EmptyFields.Cells(), [&](CellCoords cell) { return board.IsEmpty(cell); }, from,
        count, size, range, source);
}

bool HasRoomForAll(const Board& board, CellCoords from, const std::vector<CellSize>& sizes, int range,
                   CellSize source) {
    // Both records are needed. The short branch of CollectNearestRoom takes its candidates from
    // the list, while the walk knows of taken cells only through the test. The length of the list
    // also picks the branch: of 65 empty cells a thing of 2 by 1 leaves 63, so the next size goes
    // through the list.
    std::vector<CellCoords> empty = board.Indexes.EmptyFields.Cells();
    std::set<std::pair<int, int>> taken;
    for (const CellSize size : sizes) {
        const auto room = CollectNearestRoom(
            board, empty,
            [&](CellCoords cell) {
                return board.IsEmpty(cell) && !taken.contains({cell.X, cell.Y});
            },
            from, 1, size, range, source);
        // Earlier places are not reconsidered, so the order of the sizes can decide the answer: a
        // small thing that comes first may take the only spot for a large one. An empty list of
        // sizes gives true.
        if (room.empty()) return false;
        for (int x = 0; x < size.Width; ++x)
            for (int y = 0; y < size.Height; ++y) {
                const CellCoords cell{room[0].X + x, room[0].Y + y};
                taken.insert({cell.X, cell.Y});
                std::erase(empty, cell);
            }
    }
    return true;
}

std::vector<CellCoords> GetNearestEmptyCells(const Board& board, CellCoords cell) {
    // For a cell at the edge this asks about coordinates such as -1 and relies on IsEmpty to
    // refuse them.
    std::vector<CellCoords> cells;
    for (const CellCoords near : {CellCoords{cell.X - 1, cell.Y}, CellCoords{cell.X, cell.Y - 1},
                                  CellCoords{cell.X + 1, cell.Y}, CellCoords{cell.X, cell.Y + 1}})
        if (board.IsEmpty(near)) cells.push_back(near);
    return cells;
}

std::vector<CellCoords> GetRandomCells(std::vector<CellCoords> cells, int count) {
    // When all are wanted they come back in the given order, not shuffled. Otherwise each drawn
    // cell leaves the pool, so that no place is drawn twice.
    if (count >= int(cells.size())) return cells;
    std::vector<CellCoords> drawn;
    for (int i = 0; i < count; ++i) {
        // This relies on Range leaving out its upper bound: with 5 cells left the last place is 4,
        // and 5 would be the end.
        const auto place = cells.begin() + Service<Random>().Range(0, int(cells.size()));
        drawn.push_back(*place);
        cells.erase(place);
    }
    return drawn;
}

namespace {
template <class Test> std::vector<CellCoords> CellsThat(const Board& board, Test test) {
    std::vector<CellCoords> cells;
    std::ranges::copy_if(board.Cells(), std::back_inserter(cells), test);
    return cells;
}
} // namespace

std::optional<CellCoords> GetRandomField(const Board& board) {
    const auto& cells = board.Cells();
    if (cells.empty()) return std::nullopt;
    return cells[std::size_t(Service<Random>().Range(0, int(cells.size())))];
}

std::vector<CellCoords> GetRandomEmptyCells(const Board& board, int count) {
    return GetRandomCells(CellsThat(board, [&](CellCoords cell) { return board.IsEmpty(cell); }), count);
}
std::vector<CellCoords> GetRandomRevealedCells(const Board& board, int count) {
    return GetRandomCells(CellsThat(board, [&](CellCoords cell) { return board.At(cell).IsRevealed(); }),
                          count);
}

} // namespace Purrfold
