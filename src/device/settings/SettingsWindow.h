// The player's settings in tabs. Each change counts at once and is saved.
#pragma once

#include "framework/windows/Popup.h"
#include "state/settings/SettingsPreset.h"

#include <vector>

namespace Purrfold {

class Toggle;

class SettingsWindow final : public Popup<SettingsWindow> {
public:
    static constexpr const char* Id = "SettingsWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);

    void ActivateTab(int index);
    bool IsTabActive(int index) const;
    // The language was changed, so texts that are already on the board are stale.
    bool ReloadScene() const { return _settings.language != _languageBefore; }

    // It is there at once, and gone at once.
    void Activate(Immediately) override { AnimatedWindow::Activate(Immediately::Yes); }
    void Deactivate(Immediately) override { AnimatedWindow::Deactivate(Immediately::Yes); }
    void OnDestroyed() override;

private:
    void BindSwitches();
    void BindLanguages();
    void BindChoices();
    void Refresh(); // every switch, as the record has it
    void OpenAfterClosing(std::function<void()> open);
    void OnClosing();
    void Report(int exitType) const;

    SettingsPreset& _settings = SettingsPreset::GameSettings();
    Purrfold::Language _languageBefore = _settings.language;
    std::int64_t _openedAt = 0; // device seconds
    std::vector<Toggle*> _tabs;
    bool _isRefreshing = false;
};

// The one that is open stays.
void OpenSettings();

} // namespace Purrfold
