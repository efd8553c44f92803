/*
 * Keeps a label's text in step with its key, the arrival of the texts and the player's language.
 * All three lead to HandleKeyChanged, which looks the key up afresh.
 */
#include "data/texts/Localization.h"

#include "data/texts/TranslateManager.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "engine/ui/Label.h"

namespace Purrfold {

void TranslateAndSetText(Label& label, std::string_view key) {
    label.SetText(Service<ITranslateManager>().Get(key));
}

void Localization::SetKey(const std::string& value) {
    if (value == key) return;
    key = value;
    // Before the start the key is only stored; OnStarted shows it.
    if (_isStarted) HandleKeyChanged();
}

void Localization::HandleKeyChanged() {
    auto* label = Find<Label>();
    if (!label || !Service<ITranslateSettingsProvider>().HasKey(key)) return;
    TranslateAndSetText(*label, key);
    // Raised after the label has its new text, and not when label or translation is lacking.
    OnApplyText();
}

void Localization::OnStarted() {
    _isStarted = true;
    auto& texts = Service<ITranslateSettingsProvider>();
    if (texts.IsReady())
        HandleKeyChanged();
    else
        Life() += texts.IsReadyChangesStream().Subscribe([this](bool isReady) {
            if (isReady) HandleKeyChanged();
        });
    // Connected in both cases, so a later change of language is followed even if the texts were
    // not ready at the start.
    Life() += Service<LanguageSignal>().Connect([this] { HandleKeyChanged(); });
}

} // namespace Purrfold
