/*
 * Gives faults in tables their place. ReadRow runs a reader over one row, and the row remembers
 * which cell was taken last, so that Placed can name file, line and column when the reader throws.
 */
#include "data/tables/TableRow.h"

#include "data/DataReport.h"
#include "engine/base/GameContext.h"

namespace Purrfold {

std::string TableName::FileOf(std::string_view resource) {
    constexpr std::string_view root = "Data\\";
    if (resource.starts_with(root)) resource.remove_prefix(root.size());
    return ReplaceAll(resource, "\\", "/") + ".csv";
}

std::string TableRow::Placed(std::string_view reason) const {
    std::string text = _table->file + ":" + std::to_string(_line) + ": " + std::string(reason);
    // No cell was taken yet, so there is no column to blame.
    if (_lastRead < 0) return text;
    const auto column = std::size_t(_lastRead);
    // Column 2 without a title in the header is told as "cell 3".
    const bool isNamed = column < _table->header.size() && !_table->header[column].empty();
    return text + " (" + (isNamed ? _table->header[column] : "cell " + std::to_string(column + 1)) + ")";
}

void ReadRow(const TableRow& row, const std::function<void(const TableRow&)>& read) {
    auto& report = Service<DataReport>();
    try {
        const DataReport::Reading reading(row);
        read(row);
    } catch (const std::exception& error) {
        // A table further down that broke has told its own place already.
        const bool isPlaced = dynamic_cast<const DataError*>(&error) != nullptr;
        const std::string fault = isPlaced ? error.what() : row.Placed(error.what());
        // The new DataError carries the finished text, so an outer ReadRow passes it on without
        // adding its own place.
        if (!report.IsChecking()) throw DataError(fault);
        report.AddPlaced(fault);
    }
}

} // namespace Purrfold
