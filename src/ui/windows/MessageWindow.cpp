#include "ui/windows/MessageWindow.h"

namespace Purrfold {

void MessageWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", args.title);
    SetText("Window/Body/Text", args.text);
    for (const auto& [name, text, answer] : {std::tuple("Yes", args.yes, DialogButtonType::Yes),
                                             std::tuple("No", args.no, DialogButtonType::No)}) {
        const std::string path = std::string("Window/Buttons/") + name;
        SetText(path + "/Text", text);
        Owner().NeedChild(path).SetActive(!text.empty());
        OnClick(path, [this, answer = answer] { CloseWith(answer); });
    }
}

} // namespace Purrfold
