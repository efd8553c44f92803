/*
 * Runs the settings window: its tabs, switches, language and graphics choices and help buttons.
 * The widgets write straight into the shared SettingsPreset, and Refresh reads it back into them
 * with _isRefreshing raised, so that their own signals aren't taken for the player's. Closing
 * reports the settings and, if the language has changed, has the scene shown anew;
 * OpenAfterClosing holds back what should open next until that is over.
 */
#include "device/settings/SettingsWindow.h"

#include "data/texts/Localization.h"
#include "data/texts/TranslateManager.h"
#include "data/texts/TranslateSettingsProvider.h"
#include "data/texts/UrlManager.h"
#include "device/settings/ApplicationInfo.h"
#include "device/settings/PurchasesSettingWindow.h"
#include "device/support/WebPage.h"
#include "engine/scene/Stage.h"
#include "engine/ui/Button.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/windows/WindowManager.h"
#include "state/outside/GameScene.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"
#include "ui/Doors.h"
#include "ui/widgets/TabBar.h"

namespace Purrfold {

namespace {

// One row ties a toggle to its setting: Refresh reads the flag, and a change by the player goes
// through enable, which may do more than set it.
struct SettingSwitch {
    const char* path; // below the body
    bool SettingsPreset::*flag;
    void (*enable)(SettingsPreset&, bool);
};

// For settings that need nothing but the new value. It doesn't save; the handler in BindSwitches
// does that after each enable.
template <bool SettingsPreset::*Flag> void Store(SettingsPreset& settings, bool on) {
    settings.*Flag = on;
}
void PreferFive(SettingsPreset& settings, bool on) {
    settings.preferCatFiveMerges = on;
    // Saved before the signal, so whoever hears it finds the record already up to date.
    settings.Save();
    Service<SignalBus>().TryFire(PreferCatFiveMergesSettingChanged{on});
}

constexpr SettingSwitch switches[] = {
    {"General/Sound", &SettingsPreset::sound, [](SettingsPreset& s, bool on) { s.EnableSound(on); }},
    {"General/Music", &SettingsPreset::music, [](SettingsPreset& s, bool on) { s.EnableMusic(on); }},
    {"General/Notifications", &SettingsPreset::notifications,
     [](SettingsPreset& s, bool on) { s.EnableNotifications(on); }},
    {"Gameplay/Tutorial", &SettingsPreset::tutorial, &Store<&SettingsPreset::tutorial>},
    {"Gameplay/SellConfirm", &SettingsPreset::sellConfirm, &Store<&SettingsPreset::sellConfirm>},
    {"Gameplay/TapConfirm", &SettingsPreset::tapConfirm, &Store<&SettingsPreset::tapConfirm>},
    {"Gameplay/PreferFive", &SettingsPreset::preferCatFiveMerges, &PreferFive},
    {"Gameplay/ChainReactions", &SettingsPreset::allowChainReactions,
     &Store<&SettingsPreset::allowChainReactions>},
    {"Gameplay/OnlyOverlap", &SettingsPreset::onlyOverlapMerge, &Store<&SettingsPreset::onlyOverlapMerge>},
};

struct SettingsTab {
    const char *name, *title; // the title is a translation key
};
// The position is the index that the tab bar reports, so this order has to match the order of its
// tabs. The name is also that of the page below the body.
constexpr SettingsTab tabs[] = {{"General", "ui_general"},
                                {"Gameplay", "ui_gameplay"},
                                {"Language", "ui_language"},
                                {"Help", "ui_help"},
                                {"Promo", "ui_promo_code"}};

std::string_view NameOf(Graphics graphics) {
    // Indexed by the enum's value, so a new Graphics value needs a name here and a number in
    // Report's table. The names serve as translation keys.
    constexpr std::string_view names[] = {"auto", "high", "low"};
    return names[std::size_t(graphics)];
}

// Waits for the scene's next arrival and then calls open. The function is taken by value and lives
// in the task, because the window that asked for it is gone by then.
Task<> OpenWhenBack(std::function<void()> open) {
    const TaskSource<> back;
    const Connection arriving = Service<GameScene>().arrived.Connect([back] { back.Complete(); });
    co_await back;
    open();
}

} // namespace

void SettingsWindow::SetArgs(const Args&) {
    _stay.Begin();
    _tabs = &Owner().NeedChild("Window/Tabs").Need<TabBar>();
    Life() += _tabs->chosen.Connect([this](int index) { ShowTab(index); });
    BindSwitches();
    BindLanguages();
    // The order matters from here: BindLanguages has already set _languages, which Refresh uses,
    // and Refresh fills the widgets before the first tab is shown.
    ShowApplicationInfo(Owner().NeedChild("Window/Body/Help"));
    BindChoices();
    Refresh();
    ActivateTab(0);
    Life() += Service<SignalBus>().Subscribe<PurchasesSettingChanged>(
        [this](const PurchasesSettingChanged&) { Refresh(); });
    Life() += SettingsPreset::OnLanguageChanged().Connect([this] { Refresh(); });
    Life() += SettingsPreset::OnGraphicsChanged().Connect([this] { Refresh(); });
    Life() += CloseWindowStream().Subscribe([this](const WindowResult&) { OnClosing(); });
    Life() += Service<Stage>().sceneLeaving.Connect([this] {
        // Exit type 1 is leaving the scene with the window open, 0 is closing it. A window that is
        // already closed has reported from OnClosing, so one visit isn't counted twice.
        if (!IsClosed()) Report(1);
    });
}

void SettingsWindow::ActivateTab(int index) {
    _tabs->Choose(index);
}

void SettingsWindow::ShowTab(int index) {
    for (int i = 0; const SettingsTab& tab : tabs)
        Owner().NeedChild("Window/Body/" + std::string(tab.name)).SetActive(i++ == index);
    ShowTitle();
}

void SettingsWindow::ShowTitle() {
    // Refresh asks for the title before SetArgs has activated a tab, so a negative choice is taken
    // as the first one.
    SetText("Window/Title/Text",
            Service<ITranslateManager>().Get(tabs[std::size_t(std::max(0, _tabs->Chosen()))].title));
}

void SettingsWindow::BindSwitches() {
    for (const SettingSwitch& one : switches) {
        Toggle& toggle = Owner().NeedChild("Window/Body/" + std::string(one.path) + "/Toggle").Need<Toggle>();
        // The row is captured by reference, which holds because switches is a constant table that
        // outlives every window.
        Life() += toggle.changed.Connect([this, &one](bool on) {
            // Without this, setting a toggle in Refresh could store the value again and call
            // Refresh from within itself.
            if (_isRefreshing) return;
            one.enable(_settings, on);
            _settings.Save();
            Refresh();
        });
    }
}

void SettingsWindow::BindLanguages() {
    const auto& texts = Service<ITranslateSettingsProvider>();
    for (int i = 0; i < LanguageCount; ++i) {
        const Culture& culture = CultureOf(Purrfold::Language(i));
        // Each name is looked up in its own culture, so a player can find his language whatever
        // the current one is. The index in the bar is the Language value itself.
        SetText("Window/Body/Language/" + std::string(culture.EnglishName) + "/Text",
                texts.GetString(culture.Code, "ui_language_name"));
    }
    _languages = &Owner().NeedChild("Window/Body/Language").Need<TabBar>();
    Life() += _languages->chosen.Connect([this](int language) {
        if (!_isRefreshing) _settings.SetLocalization(ToString(Purrfold::Language(language)));
    });
}

void SettingsWindow::BindChoices() {
    // No redraw is needed here, since SetArgs has tied OnGraphicsChanged to Refresh.
    OnClick("Window/Body/General/Graphics/Back", [this] { _settings.ChangeGraphics(-1); });
    OnClick("Window/Body/General/Graphics/Next", [this] { _settings.ChangeGraphics(1); });
    OnClick("Window/Body/General/Purchases/Change",
            [] { Service<IWindowManager>().Show<PurchasesSettingWindow>(); });
    OnClick("Window/Body/Help/Buttons/BugReport",
            [this] { OpenAfterClosing([] { Service<Doors>().bugReport(""); }); });
    Owner()
        .NeedChild("Window/Body/Help/Buttons/BugReport")
        .SetActive(Service<Doors>().bugReport.LeadsSomewhere());
    OnClick("Window/Body/Help/Buttons/Friends",
            [this] { OpenAfterClosing([] { Service<GameWindows>().Show("SocialNetworkPopup"); }); });
    for (const char* page : {"news", "games", "terms", "privacy"})
        OnClick("Window/Body/Help/Buttons/" + std::string(page),
                [page] { ShowWebPage(Service<UrlManager>().GetUrl(page, true)); });
}

void SettingsWindow::Refresh() {
    _isRefreshing = true;
    for (const SettingSwitch& one : switches) {
        const std::string path = "Window/Body/" + std::string(one.path);
        Owner().NeedChild(path + "/Toggle").Need<Toggle>().SetOn(_settings.*one.flag);
    }
    _languages->Choose(int(_settings.language));
    ShowTitle();
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Body/General/Graphics/Value", texts.Get(NameOf(_settings.graphics)));
    SetText("Window/Body/General/Purchases/Change/Text",
            texts.Get(_settings.purchases ? "settings_on" : "settings_off"));
    _isRefreshing = false;
}

// ---- The end

void SettingsWindow::OpenAfterClosing(std::function<void()> open) {
    // A second tap while the window is closing must not open another thing.
    if (IsClosed()) return;
    // In another language the place is shown anew, and takes its windows with it.
    if (ReloadScene())
        Spawn(OpenWhenBack(std::move(open))).Release();
    else
        DestroyWindowStream().Subscribe([open = std::move(open)](const WindowResult&) { open(); }).Release();
    Close();
}

void SettingsWindow::OnClosing() {
    Report(0);
    // Compares with the language at opening, so switching to another and back again causes no
    // reload.
    if (ReloadScene()) Service<GameScene>().RefreshCurrentScene();
}

void SettingsWindow::Report(int exitType) const {
    // The first flag counts 1, the next 2, then 4 and so on: sound on, music off and notifications
    // on give 1 + 4 = 5. Changing the order of the flags would change what the reports mean.
    const auto bits = [](std::initializer_list<bool> flags) {
        int sum = 0;
        for (int bit = 1; const bool flag : flags) {
            sum += flag ? bit : 0;
            bit *= 2;
        }
        return sum;
    };
    constexpr int graphicsForReports[] = {0, 2, 1}; // auto, high, low
    OptionsReport report;
    report.exitType = exitType;
    report.general = bits({_settings.sound, _settings.music, _settings.notifications});
    report.gameplay = bits({_settings.purchases, _settings.tapConfirm, _settings.preferCatFiveMerges,
                            _settings.allowChainReactions, _settings.onlyOverlapMerge});
    report.graphics = graphicsForReports[std::size_t(_settings.graphics)];
    // The prefix tells whether the language was changed during this visit.
    report.language = (ReloadScene() ? "1_" : "0_") + std::string(ToString(_settings.language));
    report.seconds = _stay.Seconds();
    Service<IGameLogging>().DlgOptions(report);
}

void OpenSettings() {
    auto& windows = Service<IWindowManager>();
    if (!windows.GetWindow(SettingsWindow::Id)) windows.Show<SettingsWindow>();
}

} // namespace Purrfold
