/*
 * Keeps the tag table as raw text and parses a tag's lines when Get first asks for it. The result
 * stays in _read, where later calls find it.
 */
#include "data/catalogue/OfferLoaders.h"

#include "data/DataReport.h"

namespace Purrfold {

ShowcaseTagsLoader::ShowcaseTagsLoader()
    : _table(RawTable::Load("Data\\showcase_tags")) {
    for (const auto& record : _table.Records())
        if (record.key.empty()) ReportFault("Empty tag name");
}

const std::vector<TextImage>* ShowcaseTagsLoader::Get(std::string_view tagName) {
    auto read = _read.find(tagName);
    if (read == _read.end()) {
        const auto& records = _table.Records();
        // The last of a name counts.
        const auto record = std::find_if(records.rbegin(), records.rend(),
                                         [&](const auto& r) { return !r.key.empty() && r.key == tagName; });
        // Unknown tags aren't remembered, so each call for one searches the table again.
        if (record == records.rend()) return nullptr;
        const auto texts = RawTable::Cut(record->text, _table.ColumnCount());
        const std::vector<Cell> cells(texts.begin(), texts.end());
        std::vector<TextImage> lines;
        ReadRow(TableRow(_table.Name(), record->line, cells),
                [&](const TableRow& row) { lines = TextImageParser::ParseArray(row[1]); });
        // An empty result is stored too, which spares parsing that cell again; the return below
        // turns it into null.
        read = _read.emplace(tagName, std::move(lines)).first;
    }
    return read->second.empty() ? nullptr : &read->second;
}

std::vector<std::string> ShowcaseTagsLoader::Names() const {
    std::vector<std::string> names;
    for (const auto& record : _table.Records())
        names.push_back(record.key);
    // Names come in table order, with repeated and empty ones included, so Get may return null for
    // some.
    return names;
}

} // namespace Purrfold
