/*
 * Connects the panel's buttons to small demonstrations of windows, screen covers and languages.
 * Those that have to wait run as tasks, so a click returns at once and several can be under way
 * together. Ask writes the outcome back to the panel when its window closes.
 */
#include "app/workshop/WorkshopPanel.h"

#include "data/texts/TranslateManager.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {
std::string Text(std::string_view key) {
    return Service<ITranslateManager>().Get(key);
}
} // namespace

void WorkshopPanel::OnClick(std::string_view button, std::function<void()> action) {
    // The connection is tied to this component's Life, because the actions hold a pointer to it.
    Life() += Owner().NeedChild(button).Need<Button>().clicked.Connect(std::move(action));
}

void WorkshopPanel::OnStarted() {
    OnClick("Buttons/Language", [this] { NextLanguage(); });
    OnClick("Buttons/Window", [this] { Run(Ask("Cats", "A plain window.", false, false)); });
    OnClick("Buttons/Unique", [this] {
        // The three are asked for in one go, without waiting for an answer between them; only the
        // first is unique.
        Run(Ask("Only me", "While this one is open the others wait.", true, false));
        Run(Ask("Second", "I waited for my turn.", false, false));
        Run(Ask("Third", "So did I.", false, false));
    });
    OnClick("Buttons/Overlap", [this] {
        Run(Ask("Below", "I make room for the one above and come back.", false, false));
        Run(Ask("Above", "Close me to see the one below.", false, true));
    });
    OnClick("Buttons/Load", [this] { Run(Cover(LockerType::SceneLoader)); });
    OnClick("Buttons/Busy", [this] { Run(Cover(LockerType::BusyWait)); });
    ShowTexts();
}

void WorkshopPanel::ShowTexts() {
    SetText("Title/Text", Text("ui_language_name"));
    SetText("Tip", Service<ITranslateManager>().GetRandomTip());
}

void WorkshopPanel::NextLanguage() {
    // After the last language, LanguageCount - 1, comes 0 again.
    _language = (_language + 1) % LanguageCount;
    Service<ITranslateManager>().SetCulture(CultureOf(static_cast<Language>(_language)).EnglishName);
    // The panel's own texts were fetched in the old language, so they are set anew; the tip
    // changes with them.
    ShowTexts();
}

Task<> WorkshopPanel::Ask(std::string title, std::string text, bool isUnique, bool overlap) {
    // The text is moved but the title copied, as it is needed again after the wait.
    auto* window = Service<IWindowManager>().Show<MessageWindow>(
        {title, std::move(text), Text("ui_yes"), Text("ui_no")}, {isUnique, overlap, {}});
    // With no window there is no answer to wait for, and the old one stays on the panel.
    if (!window) co_return;
    const DialogButtonType answer = co_await window->Closed();
    const char* word = answer == DialogButtonType::Yes  ? "yes"
                       : answer == DialogButtonType::No ? "no"
                                                        : "nothing";
    SetText("Answer", title + ": " + word);
}

Task<> WorkshopPanel::Cover(LockerType type) {
    auto& lockers = Service<IScreenLockerManager>();
    lockers.Lock(type);
    co_await Wait(RealSeconds{3});
    lockers.Unlock(type);
}

} // namespace Purrfold
