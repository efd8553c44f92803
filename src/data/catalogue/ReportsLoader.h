// Who receives what of each report: "Data\reports". A row has the report's name; the properties that product
// analytics get under that name; the event and its members that the collector gets. "-" is for who gets
// nothing.
//
// A part is the name of a value. "level_name=level_id" sends a value under another name, "money:*" sends all
// values that are named so.
#pragma once

#include "data/tables/CatalogueLoader.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Purrfold {

struct ReportForm {
    struct Part {
        std::string sentAs, value;
        bool Takes(std::string_view valueName) const;
        bool TakesMany() const { return value.find('*') != value.npos; }
    };
    std::string name;
    std::optional<std::vector<Part>> properties;
    std::string collectorEvent; // empty: none
    std::vector<Part> members;
};

class ReportsLoader : public CatalogueLoader<ReportsLoader> {
public:
    ReportsLoader();
    const ReportForm* Find(std::string_view name) const;

private:
    std::map<std::string, ReportForm, std::less<>> _forms;
};

} // namespace Purrfold
