// A board-shaped grid of values, by column and row.
#pragma once

#include <span>
#include <stdexcept>
#include <vector>

namespace Purrfold {

// Keeps the cells in one vector, column after column: cell (x, y) lies at x * height + y, so with
// a height of 4 the cell (2, 1) has index 9. At, Column and the iterators all rely on this order.
template <class T> class Matrix {
public:
    Matrix() = default;
    Matrix(int width, int height, T value = T{})
        : _width(width)
        , _height(height)
        , _cells(std::size_t(width) * std::size_t(height), value) {}

    int Width() const { return _width; }
    int Height() const { return _height; }
    bool IsEmpty() const { return _cells.empty(); }
    bool Contains(int x, int y) const { return x >= 0 && y >= 0 && x < _width && y < _height; }

    T& At(int x, int y) {
        if (!Contains(x, y)) throw std::out_of_range("[Matrix] no such cell");
        return _cells[std::size_t(x) * std::size_t(_height) + std::size_t(y)];
    }
    // The cast only lets both versions share one check and one index; nothing is written through
    // it.
    const T& At(int x, int y) const { return const_cast<Matrix&>(*this).At(x, y); }
    T* Find(int x, int y) { return Contains(x, y) ? &At(x, y) : nullptr; }
    const T* Find(int x, int y) const { return Contains(x, y) ? &At(x, y) : nullptr; }
    // The caller keeps x from 0 to below the width; the check is in At and Find.
    std::span<const T> Column(int x) const {
        return std::span<const T>(_cells).subspan(std::size_t(x) * std::size_t(_height),
                                                  std::size_t(_height));
    }

    // Column by column.
    auto begin() { return _cells.begin(); }
    auto end() { return _cells.end(); }
    auto begin() const { return _cells.begin(); }
    auto end() const { return _cells.end(); }

private:
    int _width = 0, _height = 0;
    std::vector<T> _cells;
};

} // namespace Purrfold
