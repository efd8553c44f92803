// The text of a label in the player's language: `<Localized key="ui_play"/>` beside a `<Label/>`.
#pragma once

#include "engine/base/Signal.h"
#include "engine/scene/Component.h"
#include "framework/scene/Substitute.h"

#include <string>

namespace Purrfold {

class Label;

// Shows the translation of a key. For texts that are set once and belong to code that follows the language
// itself, or is made anew for each showing.
void TranslateAndSetText(Label& label, std::string_view key);

class Localization final : public Component {
public:
    std::string key;
    Signal<> OnApplyText; // a text was set

    void SetKey(const std::string& value);
    // Shows the key's text again. One without a translation leaves the label as it is.
    void HandleKeyChanged();

    void OnStarted() override;

private:
    bool _isStarted = false;
};

class LocalizationKeySubstitute final : public Substitute<Localization, std::string> {
    void Setter(Localization& text, const std::string& key) override { text.SetKey(key); }
};

} // namespace Purrfold
