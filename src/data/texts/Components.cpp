/*
 * Registers the text components under the names and settings that templates use. The key of
 * Localized is read as a TextKey, a type that exists to pick the reader below, which turns down
 * keys without a text.
 */
#include "data/texts/Components.h"

#include "data/texts/Localization.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "data/texts/UrlManager.h"
#include "engine/templates/ComponentRegistry.h"
#include "framework/text/WordList.h"

namespace Purrfold {

// One that the tables have.
struct TextKey {
    std::string name;
};
template <> struct SettingValue<TextKey> {
    static TextKey Read(std::string_view text) {
        const auto& texts = Service<ITranslateSettingsProvider>();
        // Until the texts are ready a key can't be checked, so it passes as it is.
        if (texts.IsReady() && !texts.HasKey(text))
            throw std::runtime_error("there is no text \"" + std::string(text) + "\"");
        return {std::string(text)};
    }
};

static void SetKey(Localization& text, const TextKey& key) {
    // Writes the field only; Localization shows the text when it starts.
    text.key = key.name;
}

void AddTextComponents(ComponentRegistry& registry) {
    registry.Add<Localization>("Localized", {{"key", SetKey}});
    registry.Add<LocalizationKeySubstitute>("LocalizationKeySubstitute",
                                            {{"pool", &LocalizationKeySubstitute::pool}});
    registry.Add<UrlOpener>("UrlOpener", {{"key", &UrlOpener::manualKey}});
}

} // namespace Purrfold
