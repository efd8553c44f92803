// Tables that lost a part of themselves: an editor or a copy may have ended too early, and what is left still
// reads.
#include "data/catalogue/KnownConstants.h"
#include "data/check/CheckData.h"
#include "data/tables/CsvTable.h"

#include <algorithm>
#include <set>

namespace Purrfold {

namespace {

// A table may also end with a whole line, and still lack half of itself.
std::string LossOf(const Resources& resources, const std::string& table, std::int64_t fewest) {
    const auto text = resources.LoadText("Data/" + std::filesystem::path(table).replace_extension().string());
    if (!text) return table + ": the table is missing";
    const std::int64_t lines = std::ranges::count(*text, '\n');
    if (!text->empty() && !text->ends_with('\n'))
        return table + ":" + std::to_string(lines + 1) + ": the table breaks off in the middle of a line";
    if (lines >= fewest) return {};
    return table + ": only " + std::to_string(lines) + " lines are left of at least " +
           std::to_string(fewest);
}

} // namespace

std::vector<std::string> FindCutTables(const Resources& resources) {
    std::vector<std::string> faults;
    const auto lengths = resources.LoadText("Data\\fewest_lines");
    if (!lengths || !lengths->ends_with('\n')) return {"fewest_lines.csv: the table is missing or cut off"};
    CsvTable("Data\\fewest_lines", *lengths).ForEach([&](const TableRow& row) {
        std::string loss = LossOf(resources, row.Text(0), std::atoll(row.Text(1).c_str()));
        if (!loss.empty()) faults.push_back(std::move(loss));
    });
    return faults;
}

std::vector<std::string> FindLostParts(const Resources& resources) {
    std::vector<std::string> faults = FindCutTables(resources);
    std::set<std::string> known;
    if (const auto text = resources.LoadText("Data\\constants"))
        CsvTable("Data\\constants", *text).ForEach([&](const TableRow& row) { known.insert(row.Text(0)); });
    for (const std::string& name : ConstantNames())
        if (!known.contains(name)) faults.push_back("constants.csv: \"" + name + "\" is missing");
    return faults;
}

} // namespace Purrfold
