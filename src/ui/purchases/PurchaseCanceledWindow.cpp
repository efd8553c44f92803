/*
 * Gives the buttons of both layouts their actions, and hides the report button while its door
 * leads nowhere.
 */
#include "ui/purchases/PurchaseCanceledWindow.h"

#include "data/texts/UrlManager.h"
#include "ui/Doors.h"

namespace Purrfold {

void PurchaseCanceledWindow::SetArgs(const Args&) {
    OnClick("Window/Buttons/Ok", [this] { Close(); });
    const auto& bugReport = Service<Doors>().bugReport;
    Owner().NeedChild("Window/Buttons/Report").SetActive(bugReport.LeadsSomewhere());
    OnClick("Window/Buttons/Report", [this, &bugReport] {
        CloseWith(DialogButtonType::Ok);
        bugReport("");
    });
    // Only one layout has this button, so a missing child is no error.
    if (Object* instructions = Owner().Child("Window/Buttons/Instructions"))
        OnClick("Window/Buttons/Instructions",
                [&opener = instructions->Need<UrlOpener>()] { opener.OpenURL(); });
}

} // namespace Purrfold
