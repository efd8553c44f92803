/*
 * Reads two CSV tables into maps by key and answers lookups from them. Load first empties the maps
 * and the language list, so a second load keeps nothing of the first. The rows of one table share
 * its header, and a text is picked by the place of its language code there, so the values of a row
 * must keep the order of the columns. The language list gathers the codes of both tables.
 */
#include "data/texts/TranslateSettingsProvider.h"

#include "data/DataReport.h"
#include "data/catalogue/RecordReader.h"
#include "engine/base/GameContext.h"
#include "engine/base/Random.h"

namespace Purrfold {

std::string TranslateSettings::Get(std::string_view languageCode) const {
    // With the header "", "en", "de", the code "de" has place 2 and takes Values[2]. "fr" is not
    // found, which gives place 3, one past the last value, and so the message.
    const auto place = std::ranges::find(*LangCodes, languageCode) - LangCodes->begin();
    return place < std::ssize(Values) ? Values[std::size_t(place)] : "language not supported for key:" + Key;
}

void CSVResourceTranslateSettingsProvider::Load() {
    _settings = {};
    _tips = {};
    _languageCodes.clear();
    LoadTranslateFile("general", _settings);
    LoadTranslateFile("loading_tips", _tips);
}

void CSVResourceTranslateSettingsProvider::LoadTranslateFile(std::string_view name,
                                                             NameMap<TranslateSettings>& texts) {
    const CsvTable table = CsvTable::Load("Data\\Translates\\" + std::string(name));
    const auto codes = std::make_shared<std::vector<std::string>>(table.Header());
    // front() below needs at least one column.
    if (codes->empty()) return;
    // Blanked instead of removed, so that the places in the header still match those in Values.
    codes->front().clear(); // the keys' column
    for (const auto& code : *codes) {
        if (code.empty()) continue;
        // Get stops at the first match, so the second column of a repeated code could not be
        // reached.
        if (std::ranges::count(*codes, code) > 1)
            throw std::runtime_error(std::string(name) + ".csv names the language " + code + " twice");
        // The second table adds just the codes that the first one did not bring.
        if (!CheckLanguageCode(code)) _languageCodes.push_back(code);
    }
    table.ForEach([&](const TableRow& row) {
        const std::string key = row.Text(0);
        if (key.empty()) return;
        if (texts.Contains(key)) NoteFault("text \"" + key + "\" stands here twice");
        TranslateSettings text{key, codes, {}};
        for (std::size_t i = 0; i < codes->size(); ++i)
            text.Values.push_back(row.Text(i));
        texts.Set(key, std::move(text));
    });
}

std::string CSVResourceTranslateSettingsProvider::GetString(std::string_view languageCode,
                                                            std::string_view key) const {
    const TranslateSettings* text = _settings.Find(key);
    return text ? text->Get(languageCode) : std::string(key);
}

std::string CSVResourceTranslateSettingsProvider::GetRandomTip(std::string_view languageCode) const {
    const auto& tips = _tips.InOrder();
    return tips.empty() ? ""
                        : tips[std::size_t(Service<Random>().Range(0, int(tips.size())))]->Get(languageCode);
}

bool CSVResourceTranslateSettingsProvider::CheckLanguageCode(std::string_view languageCode) const {
    return std::ranges::find(_languageCodes, languageCode) != _languageCodes.end();
}

} // namespace Purrfold
