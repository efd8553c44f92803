/*
 * Runs one window with two views: a row of all helpers with the carrot balance, and the settings
 * of a single helper. SetArgs wires the buttons and builds the helper cards once; after that
 * SetCommonView and SetAutomergerView switch views by showing one list of parts and hiding the
 * other. A null _automerger marks the common view, and _following holds the listeners of the
 * helper on show, so every switch has to renew both.
 */
#include "screens/helpers/AutomergerWindow.h"

#include "agents/AutomergerManager.h"
#include "data/catalogue/ItemLoader.h"
#include "data/texts/TranslateManager.h"
#include "engine/motion/Tween.h"
#include "engine/templates/Templates.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "framework/windows/WindowManager.h"
#include "screens/helpers/AutomergerCard.h"
#include "screens/helpers/AutomergerItemCard.h"
#include "screens/helpers/AutomergerPopups.h"
#include "screens/helpers/AutomergerViews.h"
#include "state/money/MaxMoney.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "ui/Doors.h"

namespace Purrfold {

namespace {

// The two lists must not share a part: each switch shows one list and hides the other. Title and
// Description are in neither, as both views use them with their own text.
constexpr const char* commonParts[]{"Cards", "Carrots", "Info"};
constexpr const char* settingsParts[]{"Figure", "Items", "Experience", "Level", "NextLevel", "Back"};

void FillBar(Object& bar, float part, bool isAtOnce) {
    auto& progress = bar.Need<ProgressBar>();
    // A fill still running would go on writing its own values over the new one, so it is stopped
    // even when the bar is set at once.
    Service<Tweens>().Kill(progress);
    if (isAtOnce) return progress.SetValue(part);
    // Starts from the value on show, so a change in the middle of a fill carries on from there
    // without a jump.
    Tween::Value<float>(progress, progress.Value(), part, 1,
                        [&progress](float value) { progress.SetValue(value); });
}

} // namespace

void AutomergerWindow::SetArgs(const Args&) {
    OnClick("Window/Body/Info", [this] { OnClickInfo(); });
    OnClick("Window/Body/Carrots/Plus",
            [] { Service<Doors>().shop(ShopTabType::Carrots | ShopTabType::Real); });
    OnClick("Window/Body/Back", [this] { SetCommonView(); });
    Life() += Player().Money->OnMoneyChanged.Connect([this](MoneyName name, int) {
        // In the settings view the carrot bar is hidden, so changes are skipped; SetCommonView
        // reads the balance anew on the way back.
        if (name == MoneyName::CARROTS && !_automerger) ShowCarrots(false);
    });
    AddCards();
    SetCommonView();
}

void AutomergerWindow::AddCards() {
    Object& row = Owner().NeedChild("Window/Body/Cards");
    for (const AutomergerTypeSettings* type : Service<IAutomergerTypeSettingsProvider>().GetSettings()) {
        auto& card = Service<Templates>().Make<AutomergerCard>("Helpers/Card", &row);
        // The card may get a null helper here: that is how it learns that this type is still
        // locked.
        card.Init(*type, AutomergerManager::Find()->GetAutomergerByType(type->TypeName));
        Life() +=
            card.settingsAsked.Connect([this](const auto& automerger) { SetAutomergerView(automerger); });
        Life() += card.followed.Connect([this] { Close(); });
    }
}

void AutomergerWindow::SetCommonView() {
    _automerger = nullptr;
    // Drops the listeners of the helper just left. Their handlers go through _automerger, which is
    // null from now on.
    _following.Clear();
    for (const char* part : commonParts)
        Owner().NeedChild(std::string("Window/Body/") + part).SetActive(true);
    for (const char* part : settingsParts)
        Owner().NeedChild(std::string("Window/Body/") + part).SetActive(false);
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text", texts.Get("auto_merger_window_title"));
    SetText("Window/Body/Description", texts.Get("auto_merger_window_description"));
    ShowCarrots(true);
}

void AutomergerWindow::ShowCarrots(bool isAtOnce) {
    const int most = MaxMoney::Instance().Get(MoneyName::CARROTS);
    const int carrots = Player().Money->GetMoneyValue(MoneyName::CARROTS);
    // The share is capped at a full bar: 50 carrots of 200 give 0.25, and 250 of 200 give 1. A
    // limit of 0 is divided as 1, which avoids a division by zero.
    FillBar(Owner().NeedChild("Window/Body/Carrots"),
            std::min(1.f, float(carrots) / float(std::max(1, most))), isAtOnce);
    SetText("Window/Body/Carrots/Text", std::to_string(carrots));
}

void AutomergerWindow::SetAutomergerView(std::shared_ptr<AutomergerState> automerger) {
    // The helper must not be null. It is stored before the listeners are connected and the view is
    // drawn, because ShowExperience and AddItemCards take it from the field.
    _automerger = std::move(automerger);
    _following.Clear();
    // A new level changes both what can be merged and the goal of the bar, so the cards are
    // rebuilt as well; plain experience below only moves the bar.
    _following += _automerger->UpgradeEvent.Connect([this](AutomergerState&) {
        AddItemCards();
        ShowExperience(true); // a new bar begins
    });
    _following += _automerger->ExperienceChangedEvent.Connect([this](int) { ShowExperience(false); });
    for (const char* part : commonParts)
        Owner().NeedChild(std::string("Window/Body/") + part).SetActive(false);
    for (const char* part : settingsParts)
        Owner().NeedChild(std::string("Window/Body/") + part).SetActive(true);
    auto& texts = Service<ITranslateManager>();
    SetText("Window/Title/Text", texts.Get(_automerger->GetViewData()->Label));
    SetText("Window/Body/Description", texts.Get("auto_merger_window_settings_description"));
    AddItemCards();
    ShowExperience(true);
}

void AutomergerWindow::ShowExperience(bool isAtOnce) {
    const AutomergerLevelSettings& level = *_automerger->GetLevelData();
    const bool isLast = IsMaxLevel(level);
    SetText("Window/Body/Level", PrintLevel(level.Level));
    SetText("Window/Body/NextLevel", PrintLevel(level.Level + 1));
    Owner().NeedChild("Window/Body/NextLevel").SetActive(!isLast);
    SetText("Window/Body/Experience/Text",
            isLast ? Service<ITranslateManager>().Get("auto_merger_exp_max") : PrintExperience(*_automerger));
    // Experience 7 with a goal of 10 fills 0.7 of the bar. The last level has no goal and shows a
    // full bar whatever the experience is.
    FillBar(Owner().NeedChild("Window/Body/Experience"),
            isLast ? 1 : float(_automerger->Experience()) / float(std::max(1, level.NextLevelExp)), isAtOnce);
}

// All that it will ever merge; what it merges now comes with a mark.
void AutomergerWindow::AddItemCards() {
    // The figure is set here too, because this also runs after an upgrade, when the helper may
    // look different.
    ShowAutomerger(Owner().NeedChild("Window/Body/Figure"), *_automerger->GetViewData());
    Object& grid = Owner().NeedChild("Window/Body/Items/Content");
    // This runs for each helper opened and after each upgrade, so without the clearing the old
    // cards would stay beside the new ones.
    grid.DestroyChildren();
    const auto now = ItemLoader::Instance().GetTags(_automerger->GetLevelData()->ItemsToMergeTags);
    for (const ItemData* item :
         ItemLoader::Instance().GetTags(_automerger->GetLastLevelData()->ItemsToMergeTags)) {
        // Compares addresses, not names: both lists come from the same loader. Items of the last
        // level that are not in the current list become Later cards, which show a lock and cannot
        // be tapped.
        const bool isNow = std::ranges::find(now, item) != now.end();
        Service<Templates>()
            .Make<AutomergerItemCard>("Helpers/ItemCard", &grid)
            .UpdateView(_automerger, *item,
                        isNow ? AutomergerItemCard::Ability::Now : AutomergerItemCard::Ability::Later);
    }
}

void AutomergerWindow::OnClickInfo() {
    auto& windows = Service<IWindowManager>();
    // Another tap does nothing while the help window is already there.
    if (!windows.GetWindow(AutomergerHelpWindow::Id)) windows.Show<AutomergerHelpWindow>();
}

} // namespace Purrfold
