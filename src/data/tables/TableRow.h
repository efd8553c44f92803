// One record of a table while it is being read: cells by position, and the place to name when one is bad.
#pragma once

#include "data/formats/Cell.h"

#include <functional>
#include <span>
#include <string>
#include <vector>

namespace Purrfold {

struct TableName {
    std::string file;                // "Levels/level_1/shop.csv"
    std::vector<std::string> header; // column names, for messages only

    // `Data\Levels\level_1\shop` is "Levels/level_1/shop.csv".
    static std::string FileOf(std::string_view resource);
};

class TableRow {
public:
    // The table's name and cells must outlive it.
    TableRow(const TableName& table, int line, std::span<const Cell> cells)
        : _table(&table)
        , _line(line)
        , _cells(cells) {}

    // A cell behind the record's end is absent, which is not the same as empty.
    Cell operator[](std::size_t column) const {
        _lastRead = int(column);
        return column < _cells.size() ? _cells[column] : Cell();
    }
    // The cell's text, empty when absent.
    std::string Text(std::size_t column) const { return std::string((*this)[column].value_or("")); }
    std::size_t Size() const { return _cells.size(); }
    int Line() const { return _line; }
    const std::string& File() const { return _table->file; }
    // The first cell: most records have their name there.
    std::string_view Key() const { return _cells.empty() ? "" : _cells[0].value_or(""); }

    // `items.csv:14: reason (Width)`. The cell taken last is the one to blame; its column is told by its
    // header, or by its number from 1.
    std::string Placed(std::string_view reason) const;

private:
    const TableName* _table;
    int _line;
    std::span<const Cell> _cells;
    mutable int _lastRead = -1;
};

// Runs a reader over a row. What it throws becomes a DataError with the place; while the tables are being
// checked it is taken down in the DataReport instead, and reading goes on.
void ReadRow(const TableRow& row, const std::function<void(const TableRow&)>& read);

} // namespace Purrfold
