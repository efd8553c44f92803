/*
 * Splits a raw table's text into records at each "@,". The first piece that isn't blank becomes
 * the header, and the later ones are kept uncut with their key and line, so that Cut can turn a
 * record into cells when somebody asks for it. Header titles, keys and cells go through the same
 * separator rule, which ignores commas inside quotes.
 */
#include "data/tables/RawTable.h"

#include "data/DataReport.h"
#include "data/tables/FileLoader.h"
#include "engine/base/GameContext.h"

#include <algorithm>

namespace Purrfold {

namespace {

constexpr std::string_view recordStart = "@,";

// Commas with an even number of quotes behind them separate cells.
std::vector<std::string_view> CutAtSeparators(std::string_view record, std::size_t mostCells) {
    // The count covers the quotes from i to the end. In "a,b",c it is 1 at the first comma, which
    // is kept, and 0 at the second, which cuts. A stray quote therefore upsets the commas before
    // it, not those after.
    std::vector<std::string_view> cells;
    auto quotesBehind = std::count(record.begin(), record.end(), '"');
    std::size_t start = 0;
    for (std::size_t i = 0; i < record.size() && cells.size() < mostCells; ++i) {
        if (record[i] == '"') --quotesBehind;
        if (record[i] != ',' || quotesBehind % 2 != 0) continue;
        cells.push_back(record.substr(start, i - start));
        start = i + 1;
    }
    // What follows the last comma is a cell too, even an empty one. Once mostCells is reached, the
    // rest of the record is dropped.
    if (cells.size() < mostCells) cells.push_back(record.substr(start));
    return cells;
}

std::string Unquoted(std::string_view part) {
    // Only spaces go here, so a line break stays in the cell.
    part = Trim(part, " ");
    if (part.size() > 1 && part.front() == '"' && part.back() == '"') part = part.substr(1, part.size() - 2);
    return ReplaceAll(ReplaceAll(part, "\"\"", "\""), "\\", "");
}

// Empty when no comma separates it from anything.
std::string KeyOf(std::string_view record) {
    const auto cells = CutAtSeparators(record, 2);
    return cells.size() < 2 ? "" : std::string(cells[0]);
}

} // namespace

RawTable RawTable::Load(std::string_view name) {
    return RawTable(name, FileLoader::Load(name));
}

RawTable::RawTable(std::string_view name, std::string_view text)
    : _name(std::make_unique<TableName>(TableName{TableName::FileOf(name), {}})) {
    int line = 1;
    std::string_view header;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(recordStart, start), text.size());
        const std::string_view piece = text.substr(start, end - start), record = Trim(piece, " ");
        if (!record.empty()) {
            // A default string_view has null data, which marks that no header was met yet.
            if (header.data() == nullptr) {
                header = record;
            } else {
                // The views point into text, which is a temporary when Load calls, so the record
                // keeps copies.
                _records.push_back({KeyOf(record), std::string(record), line});
            }
        }
        // Counted after the piece is stored, so a record carries the line on which its "@,"
        // stands.
        line += int(std::count(piece.begin(), piece.end(), '\n'));
        start = end + recordStart.size();
    }
    // Without records the header stays empty and ColumnCount is 0.
    if (_records.empty()) return;
    for (const std::string_view title : CutAtSeparators(header, std::string_view::npos))
        _name->header.emplace_back(Trim(Unquoted(title)));

    auto& report = Service<DataReport>();
    if (!report.IsChecking()) return;
    for (const Record& record : _records)
        if (record.key.find_first_of("\r\n") != std::string::npos)
            report.AddPlaced(
                TableRow(*_name, record.line, {})
                    .Placed("a name holds a line break, so nothing finds it; begin each record with \"@,\""));
}

std::vector<std::optional<std::string>> RawTable::Cut(std::string_view record, std::size_t columnCount) {
    // Each cell starts absent. With three columns, "1,2" leaves the third absent, while "1,2,"
    // makes it empty.
    std::vector<std::optional<std::string>> cells(columnCount);
    const auto parts = CutAtSeparators(record, columnCount);
    for (std::size_t i = 0; i < parts.size(); ++i)
        cells[i] = Unquoted(parts[i]);
    return cells;
}

} // namespace Purrfold
