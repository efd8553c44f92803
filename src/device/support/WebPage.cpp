/*
 * Opens an address in the browser and, where that fails, copies it to the clipboard and shows it
 * in a message. OpenWebPage may learn of the failure at once or within five seconds; ShowWebPage
 * starts it for callers that need no answer.
 */
#include "device/support/WebPage.h"

#include "data/formats/TextTemplate.h"
#include "data/texts/TranslateManager.h"
#include "device/consent/GDPRService.h"
#include "engine/device/Device.h"
#include "engine/platform/AppWindow.h"
#include "engine/time/Clocks.h"
#include "framework/windows/WindowManager.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

namespace {

void TellAddress(const std::string& address) {
    SetClipboardText(address);
    auto& texts = Service<ITranslateManager>();
    const MessageWindow::Args message{
        .title = texts.Get("no_browser_title"),
        .text = TextTemplate::Tpl(texts.Get("no_browser_text"), {{"address", address}}),
        .yes = texts.Get("got_it"),
        .no = {}};
    ShowOptions above;
    above.overlap = true;
    // The question for consent has links, too.
    if (auto* window = Service<IWindowManager>().Show<MessageWindow>(message, above))
        window->OwnCanvas().SetSortingOrder(GDPRWindow::SortingOrder + 1);
}

} // namespace

Task<bool> OpenWebPage(std::string address) {
    const auto opened = Service<Device>().OpenUrl(address);
    if (!opened) {
        LogWarning("[WebPage] " + opened.Reason());
        TellAddress(address);
        co_return false;
    }
    constexpr double patience = 5; // seconds; a browser that runs by then shows the page
    const double end = Service<Clocks>().Real().value + patience;
    // The flag behind opened turns true when the browser failed. Silence counts as success, so a
    // good start is reported only after the full five seconds, while a failure ends the wait
    // early.
    while (!**opened && Service<Clocks>().Real().value < end)
        co_await NextFrame();
    if (**opened) TellAddress(address);
    co_return !**opened;
}

void ShowWebPage(const std::string& address) {
    // The address is a parameter and not a capture: the coroutine keeps its own copy of a
    // parameter, while the lambda itself is gone after this line.
    Spawn([](std::string page) -> Task<> { co_await OpenWebPage(std::move(page)); }(address)).Release();
}

} // namespace Purrfold
