/*
 * Turns the reports table into forms that Find looks up by name, null for an unknown one. A cell
 * is cut at white space into parts, and each part tells through Takes which values belong to it.
 */
#include "data/catalogue/ReportsLoader.h"

#include "data/catalogue/RecordReader.h"

#include <sstream>

namespace Purrfold {

namespace {

constexpr int PROPERTIES = 1;
constexpr int COLLECTOR_EVENT = 2;
constexpr int MEMBERS = 3;

std::vector<ReportForm::Part> ReadReportParts(const std::string& cell) {
    std::vector<ReportForm::Part> parts;
    std::istringstream words(cell);
    for (std::string word; words >> word;) {
        // Only the first "=" cuts: "a=b=c" gives sentAs "a" and value "b=c".
        const auto other = word.find('=');
        parts.push_back({word.substr(0, other), other == word.npos ? word : word.substr(other + 1)});
    }
    return parts;
}

} // namespace

bool ReportForm::Part::Takes(std::string_view valueName) const {
    if (!TakesMany()) return valueName == value;
    const std::string_view pattern = value;
    const std::size_t star = pattern.find('*');
    // The length rule keeps head and tail from sharing letters: "a*a" refuses "a", as 1 + 1 is
    // less than 3.
    return valueName.size() + 1 >= pattern.size() && valueName.starts_with(pattern.substr(0, star)) &&
           valueName.ends_with(pattern.substr(star + 1));
}

ReportsLoader::ReportsLoader() {
    ReadTable("reports", [&](const RecordReader& row) {
        ReportForm form{.name = row.Text(0)};
        // "-" leaves properties unset, while an empty cell sets an empty list and so passes the
        // check for a receiver below.
        if (const std::string cell = row.Text(PROPERTIES); cell != "-")
            form.properties = ReadReportParts(cell);
        form.collectorEvent = row.String(COLLECTOR_EVENT);
        if (!form.collectorEvent.empty()) form.members = ReadReportParts(row.Text(MEMBERS));
        if (!form.properties && form.collectorEvent.empty())
            ReportFault("nobody receives \"" + form.name + "\"");
        // The message needs the name after form is moved away; on a repeated name emplace keeps
        // the first form.
        const std::string name = form.name;
        if (!_forms.emplace(name, std::move(form)).second) ReportFault("\"" + name + "\" stands here twice");
    });
}

const ReportForm* ReportsLoader::Find(std::string_view name) const {
    const auto found = _forms.find(name);
    return found == _forms.end() ? nullptr : &found->second;
}

} // namespace Purrfold
