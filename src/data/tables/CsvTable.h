// A comma-separated table with quoted cells, read whole.
#pragma once

#include "data/tables/TableRow.h"

#include <functional>
#include <memory>

namespace Purrfold {

enum class HeaderRow { Skip, None };

class CsvTable {
public:
    // By resource name, `Data\items`; throws when there is none.
    static CsvTable Load(std::string_view name, HeaderRow header = HeaderRow::Skip);
    CsvTable(std::string_view name, std::string_view text, HeaderRow header = HeaderRow::Skip);

    CsvTable(CsvTable&&) = default;

    // Calls for each record in order. What the callback throws ends the table with a DataError that names the
    // place; only while the tables are being checked is it taken down and reading goes on.
    void ForEach(const std::function<void(const TableRow&)>& read) const;
    // The same, but a bad record is always logged and left out.
    void ForEachGuarded(const std::function<void(const TableRow&)>& read) const;

    std::size_t RowCount() const { return _rows.size(); }
    TableRow Row(std::size_t index) const;
    const std::vector<std::string>& Header() const { return _name->header; }

private:
    struct RowPlace {
        std::size_t firstCell, cellCount;
        int line;
    };
    std::unique_ptr<TableName> _name;
    std::vector<char> _text; // cells point into it
    std::vector<Cell> _cells;
    std::vector<RowPlace> _rows;
};

} // namespace Purrfold
