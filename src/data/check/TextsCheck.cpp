/*
 * Compares the columns of all languages in two translation tables with the English column and
 * files each fault with the DataReport service. CheckTexts starts CheckLanguages for each table,
 * which finds the columns by the culture codes in the header and then hands every cell to
 * CheckText along with the placeholders of its row's English text. Nothing is returned and a fault
 * does not stop the run, but a table without an English column has its rows skipped.
 */
#include "data/check/CheckParts.h"
#include "data/tables/CsvTable.h"
#include "data/texts/Culture.h"
#include "engine/base/GameContext.h"

#include <algorithm>
#include <optional>
#include <set>

namespace Purrfold {

namespace {

// The "{names}" in a text.
std::set<std::string> Placeholders(std::string_view text) {
    std::set<std::string> names;
    // The search goes on right behind the opening brace, so "{a{b}" gives both "{a{b}" and "{b}".
    // As a set, the names may stand in another order or be repeated: "{0} of {1}" matches "{1}:
    // {0}, {0}".
    for (auto open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
        const auto close = text.find('}', open);
        if (close == text.npos) break;
        names.emplace(text.substr(open, close - open + 1));
    }
    return names;
}

void CheckText(const std::string& key, std::string_view text, const std::set<std::string>& placeholders,
               const Culture& culture) {
    auto& report = Service<DataReport>();
    const std::string what = std::string(culture.EnglishName) + " text of \"" + key + "\"";
    // At most one fault is reported for a text. Emptiness comes first, because an empty text would
    // often fail the later tests too.
    if (text.empty()) {
        report.Add("the " + what + " is missing");
    } else if (Placeholders(text) != placeholders) {
        report.Add("the " + what + " has other {names} than the English one");
    } else if (key.starts_with("plural_") && std::ranges::count(text, ',') != 2) {
        report.Add("the " + what + " needs three forms between commas");
    }
}

void CheckLanguages(const std::string& name) {
    const CsvTable table = CsvTable::Load("Data\\Translates\\" + name);
    const auto columnOf = [&](const Culture& culture) -> std::optional<std::size_t> {
        const auto column = std::ranges::find(table.Header(), culture.Code);
        if (column == table.Header().end()) return std::nullopt;
        return std::size_t(column - table.Header().begin());
    };
    // Missing columns are reported here, once for the table, so that the loop over the rows can
    // pass over them silently.
    for (int i = 0; i < LanguageCount; ++i)
        if (const Culture& culture = CultureOf(Language(i)); !columnOf(culture))
            Service<DataReport>().AddPlaced("Translates/" + name + ".csv:1: there is no column \"" +
                                            std::string(culture.Code) + "\"");
    const auto english = columnOf(CultureOf(Language::English));
    if (!english) return;
    table.ForEach([&](const TableRow& row) {
        const std::string key = row.Text(0);
        const auto placeholders = Placeholders(row.Text(*english));
        // A row with an empty key is skipped as a whole, since the key is what a report would
        // name.
        for (int i = 0; i < LanguageCount && !key.empty(); ++i)
            if (const auto column = columnOf(CultureOf(Language(i))))
                CheckText(key, row.Text(*column), placeholders, CultureOf(Language(i)));
    });
    // Without rows the loop above finds no fault at all, so an empty table needs a report of its
    // own.
    if (table.RowCount() == 0)
        Service<DataReport>().AddPlaced("Translates/" + name + ".csv: there is no text");
}

} // namespace

void CheckTexts() {
    CheckLanguages("general");
    CheckLanguages("loading_tips");
    // Texts that the program itself asks for.
    for (const char* key : {"plural_days", "short_days", "short_hours", "short_minutes", "short_seconds",
                            "rarity_common", "rarity_uncommon", "rarity_rare", "rarity_epic",
                            "rarity_legendary", "rarity_mythical", "stack_amount_description"})
        ExpectName(NameKind::Text, key);
}

} // namespace Purrfold
