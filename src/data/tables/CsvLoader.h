// Grids: tables that are asked by column and row, such as the cells of a board.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class TextGrid {
public:
    using Text = std::optional<std::string>; // nothing where the row was too short

    TextGrid() = default;
    TextGrid(int width, int height)
        : _width(width)
        , _height(height)
        , _cells(std::size_t(width) * height) {}

    int Width() const { return _width; }
    int Height() const { return _height; }
    Text& At(int column, int row) { return _cells.at(Place(column, row)); }
    const Text& At(int column, int row) const { return _cells.at(Place(column, row)); }

private:
    std::size_t Place(int column, int row) const;

    int _width = 0, _height = 0;
    std::vector<Text> _cells;
};

class CsvLoader {
public:
    // The header's length is the width; board grids skip their first column, which holds row numbers.
    static TextGrid LoadGrid(std::string_view name, int skipColumns);
    // Writes the form that LoadGrid reads with one column skipped. Cells without a text become "-", here too.
    static void SaveGrid(const std::filesystem::path& file, TextGrid& grid);
    // Plain lines of at most 50 cells: no header, no quotes.
    static TextGrid LoadOldToNewMap(std::string_view name);
};

} // namespace Purrfold
