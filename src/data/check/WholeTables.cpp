// Tables that lost a part of themselves: an editor or a copy may have ended too early, and what is left still
// reads.
#include "data/catalogue/KnownConstants.h"
#include "data/check/CheckData.h"
#include "data/tables/CsvTable.h"
#include "engine/files/SafeFile.h"

#include <algorithm>
#include <set>

namespace Purrfold {

std::vector<std::string> FindLostParts(const Resources& resources) {
    std::vector<std::string> faults;
    for (const auto& root : resources.Roots()) {
        std::error_code missing;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / "Data", missing)) {
            if (entry.path().extension() != ".csv") continue;
            const auto text = SafeFile(entry.path()).Read();
            const std::string place = std::filesystem::relative(entry.path(), root / "Data").string() + ":";
            if (!text)
                faults.push_back(place + " " + text.Reason());
            else if (!text->empty() && !text->ends_with('\n'))
                faults.push_back(place + std::to_string(std::ranges::count(*text, '\n') + 1) +
                                 ": the table breaks off in the middle of a line");
        }
    }
    std::set<std::string> known;
    if (const auto text = resources.LoadText("Data\\constants"))
        CsvTable("Data\\constants", *text).ForEach([&](const TableRow& row) { known.insert(row.Text(0)); });
    for (const std::string& name : ConstantNames())
        if (!known.contains(name)) faults.push_back("constants.csv: \"" + name + "\" is missing");
    return faults;
}

} // namespace Purrfold
