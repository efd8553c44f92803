// The player's settings in tabs. Each change counts at once and is saved.
#pragma once

#include "state/settings/SettingsPreset.h"
#include "ui/windows/InstantPopup.h"
#include "ui/windows/WindowStay.h"

namespace Purrfold {

class TabBar;

class SettingsWindow final : public InstantPopup<SettingsWindow> {
public:
    static constexpr const char* Id = "SettingsWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);

    void ActivateTab(int index);
    // The language was changed, so texts that are already on the board are stale.
    bool ReloadScene() const { return _settings.language != _languageBefore; }

private:
    void ShowTab(int index);
    void ShowTitle(); // that of the tab
    void BindSwitches();
    void BindLanguages();
    void BindChoices();
    void Refresh(); // every switch, as the record has it
    void OpenAfterClosing(std::function<void()> open);
    void OnClosing();
    void Report(int exitType) const;

    SettingsPreset& _settings = SettingsPreset::GameSettings();
    Purrfold::Language _languageBefore = _settings.language;
    WindowStay _stay;
    TabBar* _tabs = nullptr;
    TabBar* _languages = nullptr;
    bool _isRefreshing = false;
};

// The one that is open stays.
void OpenSettings();

} // namespace Purrfold
