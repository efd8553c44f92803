#include "ui/windows/MessageWindow.h"

#include "framework/windows/WindowManager.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

void MessageWindow::SetArgs(const Args& args) {
    SetText("Window/Title/Text", args.title);
    SetText("Window/Body/Text", args.text);
    if (args.picture || !args.figure.empty()) MakeRoomForPicture();
    ShowPicture(
        Owner().NeedChild("Window/Body/Picture"),
        {.picture = args.picture, .figure = args.figure, .title = {}, .description = {}, .count = {}});
    for (const auto& [name, text, answer] : {std::tuple("Yes", args.yes, DialogButtonType::Yes),
                                             std::tuple("No", args.no, DialogButtonType::No)}) {
        const std::string path = std::string("Window/Buttons/") + name;
        SetText(path + "/Text", text);
        Owner().NeedChild(path).SetActive(!text.empty());
        OnClick(path, [this, answer = answer] { CloseWith(answer); });
    }
}

void MessageWindow::MakeRoomForPicture() {
    Area& picture = Area::Of(Owner().NeedChild("Window/Body/Picture"));
    const float height = picture.Size().y;
    Owner().NeedChild("Window/Body/Glow").SetActive(true);
    Area& window = Area::Of(Owner().NeedChild("Window"));
    window.SetSizeDelta(window.SizeDelta() + Vec2{0, height * 0.7f});
    Area::Of(Owner().NeedChild("Window/Body/Text")).SetMargins(0, 0, 0, height);
}

MessageWindow* ShowMessage(const std::string& windowId, const MessageWindow::Args& args) {
    return dynamic_cast<MessageWindow*>(Service<IWindowManager>().ShowWindow(windowId, args, {}));
}

} // namespace Purrfold
