/*
 * Builds reward choosers from table rows and answers lookups by name. The constructor reads the
 * whole table once into `_choosers`, reporting and skipping rows with an empty name or an unknown
 * type. `Get` looks there first, then in `_inline`, where it keeps the choosers that it makes from
 * the asked text itself.
 */
#include "data/rewards/RewardChooserLoader.h"

#include "data/DataReport.h"
#include "data/formats/Cell.h"
#include "data/tables/CsvTable.h"

namespace Purrfold {

namespace {

// Null for any other type word; the constructor turns that into a fault and skips the row.
std::unique_ptr<RewardChooserData> MakeChooser(std::string_view type, std::string name, std::string param) {
    if (type == "list") return std::make_unique<RewardChooserListData>(std::move(name), std::move(param));
    if (type == "random") return std::make_unique<RewardChooserRandomData>(std::move(name), std::move(param));
    if (type == "range") return std::make_unique<RewardChooserRangeData>(std::move(name), std::move(param));
    return nullptr;
}

// The names stand alone, or behind the range they are for.
void ExpectChosen(std::string_view param) {
    // The last part after a colon is the name: "1-5:gift" checks "gift", and so does a plain
    // "gift".
    for (const std::string_view entry : Split(param, ','))
        ExpectName(NameKind::RewardChooser, Split(entry, ':').back());
}

} // namespace

RewardChooserLoader::RewardChooserLoader() {
    CsvTable::Load("Data\\reward_choosers").ForEach([this](const TableRow& row) {
        const std::string name = row.Text(0), type = row.Text(1), param = LinesToCommas(row.Text(2));
        if (name.empty()) return ReportFault("Empty reward chooser name");
        auto chooser = MakeChooser(type, name, param);
        if (!chooser) return ReportFault("Unknown type " + type + " of reward chooser " + name);
        ExpectChosen(param);
        _choosers.Set(name, std::move(chooser));
    });
}

const RewardChooserData* RewardChooserLoader::Get(std::string_view name) {
    if (const auto* chooser = _choosers.Find(name)) return chooser;
    // The table was asked with the name as given. From here on line breaks count as commas, so
    // both spellings of one list share a single entry in `_inline`.
    const std::string text = LinesToCommas(name);
    if (const auto* chooser = _inline.Find(text)) return chooser;
    if (text.find(',') == text.npos)
        return &_inline.Set(text, std::make_unique<RewardChooserSingleData>(text));
    return &_inline.Set(text, std::make_unique<RewardChooserListData>(text, text));
}

} // namespace Purrfold
