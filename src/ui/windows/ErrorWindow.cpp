/*
 * Shows failures in the message window registered as "ErrorWindow", either within a translated
 * sentence or with a text of the caller's own.
 */
#include "ui/windows/ErrorWindow.h"

#include "data/formats/CatalogueLookups.h"
#include "data/formats/TextTemplate.h"
#include "ui/Doors.h"
#include "ui/windows/MessageWindow.h"

namespace Purrfold {

void ShowError(const std::string& error) {
    auto* window = ShowMessage(
        "ErrorWindow", {.title = Translate("error_window_title"),
                        .text = TextTemplate::Tpl(Translate("error_window_description"), {{"error", error}}),
                        .yes = Translate("got_it"),
                        .no = Service<Doors>().bugReport.LeadsSomewhere() ? Translate("ui_bug_report") : "",
                        .figure = "cat/tuxedo"});
    // Without a window there is no answer to listen for.
    if (!window) return;
    // The error is captured by copy, as the answer comes after this call has returned. The second
    // button is the report; closing without an answer counts as None and reports nothing.
    window->Life() += window->CloseWindowStream().Subscribe([error](const WindowResult& result) {
        if (result.ValueOr(DialogButtonType::None) == DialogButtonType::No) Service<Doors>().bugReport(error);
    });
}

void ShowError(const std::string& title, const std::string& text) {
    ShowMessage("ErrorWindow",
                {.title = title, .text = text, .yes = Translate("got_it"), .no = {}, .figure = "cat/tuxedo"});
}

} // namespace Purrfold
