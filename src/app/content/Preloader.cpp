/*
 * Shows download progress and changing tips, and puts questions to the player while content is
 * fetched. Both questions go through Ask, which opens a panel, waits for one of its buttons and
 * hands back that button's name; the callers turn the name into a yes or no, or into a retry, a
 * report or a quit. The tips run beside this as a task of their own.
 */
#include "app/content/Preloader.h"

#include "app/GameLoop.h"
#include "app/content/ContentLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "data/texts/TranslateManager.h"
#include "device/support/BugReportWindow.h"
#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

// At once: it may be asked something before its first frame.
void Preloader::OnCreated() {
    for (const char* panel : {"Agreement", "ConnectionLost"})
        Owner().NeedChild(panel).SetActive(false);
}

void Preloader::OnStarted() {
    Run(ChangeTips());
}

namespace {
std::ptrdiff_t CountLetters(const std::string& text) {
    // In UTF-8 a byte of the form 10xxxxxx continues a character, so only the others count: "né"
    // has three bytes but gives 2.
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}
} // namespace

// Long ones stay longer.
Task<> Preloader::ChangeTips() {
    while (true) {
        const std::string tip = Service<ITranslateManager>().GetRandomTip();
        SetText("Tip", tip);
        // An eighth of a second per letter, but at least three: 16 letters still get 3, 40 letters
        // get 5.
        co_await Wait(RealSeconds{std::max(0.125 * double(CountLetters(tip)), 3.0)});
    }
}

void Preloader::ShowProgress(double received, double total, Sizes sizes) {
    // A total of zero shows a full bar instead of dividing by it.
    Owner().NeedChild("Bar").Need<ProgressBar>().SetValue(total > 0 ? float(received / total) : 1.f);
    std::string text;
    if (sizes == Sizes::Shown)
        text = TextTemplate::Tpl(
            Translate("content_download_screen_title"),
            {{"received_size", GetBytesString(received)}, {"download_size", GetBytesString(total)}});
    // Set even when sizes are hidden: the empty text wipes what an earlier call left.
    SetText("Bar/Text", text);
}

// Takes its arguments by value, as they must last through the wait.
Task<std::string> Preloader::Ask(std::string panel, std::vector<std::string> answers) {
    Object& question = Owner().NeedChild(panel);
    question.SetActive(true);
    const TaskSource<std::string> answer;
    Lifetime listening;
    for (const std::string& name : answers)
        listening += question.NeedChild("Buttons/" + name).Need<Button>().clicked.Connect([=] {
            answer.Complete(name);
        });
    const std::string given = co_await answer;
    question.SetActive(false);
    co_return given;
}

Task<bool> Preloader::AskForDownload(std::string size) {
    SetText("Agreement/Text",
            TextTemplate::Tpl(Translate("content_dowload_agreement_description"), {{"download_size", size}}));
    const std::vector<std::string> answers{"No", "Yes"};
    co_return co_await Ask("Agreement", answers) == "Yes";
}

Task<> Preloader::ShowConnectionLost(std::string message) {
    const std::vector<std::string> answers{"Close", "Report", "Retry"};
    while (true) {
        const std::string answer = co_await Ask("ConnectionLost", answers);
        if (answer == "Retry") co_return;
        // Quit does not come back, so only "Report" gets past this line; then the question is
        // asked again.
        if (answer == "Close") co_await Quit();
        // There is no game yet to take a picture or a save of.
        Service<IWindowManager>().Show<BugReportWindow>(
            {.topic = SupportTopic::Bug, .message = message, .canAttach = false});
    }
}

Task<> Preloader::Quit() {
    Service<ProgramEnd>().isWanted = true;
    // Nothing completes this source, so the caller stays suspended.
    const TaskSource<> never;
    co_await never;
}

} // namespace Purrfold
