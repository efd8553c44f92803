// A raw table: every record begins with "@,", and its cells may hold line breaks outside quotes.
//
// Two traps: a line break before the next "@," belongs to the last cell, so tables end in a column that
// nobody reads; and a name is all the text between "@," and the next comma.
#pragma once

#include "data/tables/TableRow.h"

#include <memory>
#include <optional>

namespace Purrfold {

class RawTable {
public:
    struct Record {
        std::string key, text;
        int line;
    };

    static RawTable Load(std::string_view name);
    RawTable(std::string_view name, std::string_view text);

    const std::vector<Record>& Records() const { return _records; }
    std::size_t ColumnCount() const { return _name->header.size(); }
    const TableName& Name() const { return *_name; }

    // Cuts a record into cells without their quotes; those it lacks are absent.
    static std::vector<std::optional<std::string>> Cut(std::string_view record, std::size_t columnCount);

private:
    std::unique_ptr<TableName> _name;
    std::vector<Record> _records;
};

} // namespace Purrfold
