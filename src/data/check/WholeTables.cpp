// Tables that lost a part of themselves: an editor or a copy may have ended too early, and what is left still
// reads.
#include "data/catalogue/KnownConstants.h"
#include "data/check/CheckData.h"
#include "data/tables/CsvTable.h"
#include "engine/files/SafeFile.h"

#include <algorithm>
#include <set>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

// A table may also end with a whole line, and still lack half of itself.
std::string LackOfLines(const Resources& resources, const std::string& table, std::int64_t fewest) {
    const auto text = resources.LoadText("Data/" + fs::path(table).replace_extension().string());
    if (!text) return table + ": the table is missing";
    const std::int64_t lines = std::ranges::count(*text, '\n');
    if (lines >= fewest) return {};
    return table + ": only " + std::to_string(lines) + " lines are left of at least " +
           std::to_string(fewest);
}

} // namespace

std::vector<std::string> FindLostParts(const Resources& resources) {
    std::vector<std::string> faults;
    for (const auto& root : resources.Roots()) {
        std::error_code missing;
        for (const auto& entry : fs::recursive_directory_iterator(root / "Data", missing)) {
            if (entry.path().extension() != ".csv") continue;
            const auto text = SafeFile(entry.path()).Read();
            const std::string place = fs::relative(entry.path(), root / "Data").string() + ":";
            if (!text)
                faults.push_back(place + " " + text.Reason());
            else if (!text->empty() && !text->ends_with('\n'))
                faults.push_back(place + std::to_string(std::ranges::count(*text, '\n') + 1) +
                                 ": the table breaks off in the middle of a line");
        }
    }
    if (const auto lengths = resources.LoadText("Data\\fewest_lines"))
        CsvTable("Data\\fewest_lines", *lengths).ForEach([&](const TableRow& row) {
            std::string lack = LackOfLines(resources, row.Text(0), std::atoll(row.Text(1).c_str()));
            if (!lack.empty()) faults.push_back(std::move(lack));
        });
    std::set<std::string> known;
    if (const auto text = resources.LoadText("Data\\constants"))
        CsvTable("Data\\constants", *text).ForEach([&](const TableRow& row) { known.insert(row.Text(0)); });
    for (const std::string& name : ConstantNames())
        if (!known.contains(name)) faults.push_back("constants.csv: \"" + name + "\" is missing");
    return faults;
}

} // namespace Purrfold
