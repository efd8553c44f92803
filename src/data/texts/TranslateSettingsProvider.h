// The texts of the game in every language: "Data\Translates\general", and "loading_tips" for the loading
// screen.
#pragma once

#include "data/settings/Settings.h"
#include "data/tables/NameMap.h"

namespace Purrfold {

class ITranslateSettingsProvider : public ISettings {
public:
    // The key itself for an unknown key; a text that says so for a language that the row lacks.
    virtual std::string GetString(std::string_view languageCode, std::string_view key) const = 0;
    virtual std::string GetRandomTip(std::string_view languageCode) const = 0;
    virtual bool CheckLanguageCode(std::string_view languageCode) const = 0;
    virtual bool HasKey(std::string_view key) const = 0;
};

// One text: a row of a table.
struct TranslateSettings {
    std::string Key;
    std::shared_ptr<const std::vector<std::string>> LangCodes; // the table's header
    std::vector<std::string> Values;                           // under the codes of the same places

    std::string Get(std::string_view languageCode) const;
};

class CSVResourceTranslateSettingsProvider final : public SettingsProvider<ITranslateSettingsProvider> {
public:
    std::string GetString(std::string_view languageCode, std::string_view key) const override;
    std::string GetRandomTip(std::string_view languageCode) const override;
    bool CheckLanguageCode(std::string_view languageCode) const override;

    bool HasKey(std::string_view key) const override { return _settings.Contains(key); }

protected:
    void Load() override;

private:
    void LoadTranslateFile(std::string_view name, NameMap<TranslateSettings>& texts);

    NameMap<TranslateSettings> _settings, _tips;
    std::vector<std::string> _languageCodes;
};

} // namespace Purrfold
