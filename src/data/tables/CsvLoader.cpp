/*
 * Moves grids of text between files and memory. LoadGrid goes through CsvTable and so understands
 * a header and quotes, while LoadOldToNewMap splits the raw text itself. SaveGrid adds a header
 * and a column of row numbers, which LoadGrid leaves out when it skips one column.
 */
#include "data/tables/CsvLoader.h"

#include "data/tables/CsvTable.h"
#include "data/tables/FileLoader.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace Purrfold {

// Cells lie row by row: in a grid 5 wide, column 2 of row 3 is 3 * 5 + 2 = 17. The column needs
// its own check, as column 5 of row 0 would otherwise be the first cell of row 1.
std::size_t TextGrid::Place(int column, int row) const {
    if (column < 0 || column >= _width || row < 0 || row >= _height)
        throw std::out_of_range("[TextGrid] no cell at " + std::to_string(column) + ", " +
                                std::to_string(row));
    return std::size_t(row) * std::size_t(_width) + std::size_t(column);
}

TextGrid CsvLoader::LoadGrid(std::string_view name, int skipColumns) {
    const auto table = CsvTable::Load(name);
    // Cells beyond the header's length are ignored. Skipping more columns than there are gives
    // width 0.
    TextGrid grid(std::max(0, int(table.Header().size()) - skipColumns), int(table.RowCount()));
    for (int row = 0; row < grid.Height(); ++row) {
        const TableRow cells = table.Row(std::size_t(row));
        for (int column = 0; column < grid.Width(); ++column)
            if (const Cell cell = cells[std::size_t(skipColumns + column)])
                grid.At(column, row) = std::string(*cell);
    }
    return grid;
}

namespace {

// Doubles inner quotes, so a"b is written as "a""b".
std::string Quoted(const std::string& cell) {
    if (cell.find_first_of(",\"\r\n") == std::string::npos) return cell;
    std::string quoted(1, '"');
    return quoted.append(ReplaceAll(cell, "\"", "\"\"")).append(1, '"');
}

} // namespace

void CsvLoader::SaveGrid(const std::filesystem::path& file, TextGrid& grid) {
    std::ostringstream text;
    // The header begins with an empty cell above the row numbers: ",1,2,3" for width 3.
    for (int column = 1; column <= grid.Width(); ++column)
        text << ',' << column;
    for (int row = 0; row < grid.Height(); ++row) {
        text << '\n' << row + 1;
        for (int column = 0; column < grid.Width(); ++column) {
            auto& cell = grid.At(column, row);
            if (!cell || cell->empty()) cell.emplace("-");
            text << ',' << Quoted(*cell);
        }
    }
    std::ofstream out(file, std::ios::binary | std::ios::trunc);
    // Flushed before the check, because an error met only when the stream closes would go
    // unnoticed.
    if (!(out << text.str()) || !out.flush()) throw std::runtime_error(file.string() + " cannot be written");
}

TextGrid CsvLoader::LoadOldToNewMap(std::string_view name) {
    constexpr std::size_t width = 50;
    // The pair must go first, or each \r\n would become two line breaks and add an empty row.
    const std::string text = ReplaceAll(ReplaceAll(FileLoader::Load(name), "\r\n", "\n"), "\r", "\n");
    auto lines = Split(text, '\n');
    // A line break at the end of the file starts no row.
    if (lines.back().empty()) lines.pop_back();
    TextGrid grid(int(width), int(lines.size()));
    for (std::size_t line = 0; line < lines.size(); ++line) {
        const auto cells = Split(lines[line], ',');
        if (cells.size() > width)
            throw std::out_of_range(TableName::FileOf(name) + ":" + std::to_string(line + 1) +
                                    ": more than 50 cells");
        for (std::size_t column = 0; column < cells.size(); ++column)
            grid.At(int(column), int(line)) = std::string(cells[column]);
    }
    return grid;
}

} // namespace Purrfold
