/*
 * Shows a message in the same layout in two ways: as a window of the window manager, or as a
 * SceneMessage that is made directly from its template. Fill does the work for both and hands the
 * pressed button to a callback. That callback is what differs: MessageWindow closes with the
 * answer, while SceneMessage closes itself and may then run `confirmed`.
 */
#include "ui/windows/MessageWindow.h"

#include "engine/templates/Templates.h"
#include "engine/ui/Button.h"
#include "framework/windows/WindowManager.h"
#include "ui/stuff/StuffDisplay.h"

namespace Purrfold {

namespace {

void MakeRoomForPicture(const Object& owner) {
    Area& picture = Area::Of(owner.NeedChild("Window/Body/Picture"));
    const float height = picture.Size().y;
    owner.NeedChild("Window/Body/Glow").SetActive(true);
    Area& window = Area::Of(owner.NeedChild("Window"));
    // The window grows by less than the text gives up: a picture 200 high adds 140 to the window
    // and a margin of 200 to the text.
    window.SetSizeDelta(window.SizeDelta() + Vec2{0, height * 0.7f});
    Area::Of(owner.NeedChild("Window/Body/Text")).SetMargins(0, 0, 0, height);
}

void Fill(const Object& owner, const Message& message, const std::function<void(DialogButtonType)>& answer) {
    Component::SetText(owner, "Window/Title/Text", message.title);
    Component::SetText(owner, "Window/Body/Text", message.text);
    if (message.picture || !message.figure.empty()) MakeRoomForPicture(owner);
    StuffDisplay display;
    display.picture = message.picture;
    display.figure = message.figure;
    ShowPicture(owner.NeedChild("Window/Body/Picture"), display);
    for (const auto& [name, text, type] : {std::tuple("Yes", message.yes, DialogButtonType::Yes),
                                           std::tuple("No", message.no, DialogButtonType::No)}) {
        const std::string path = std::string("Window/Buttons/") + name;
        Component::SetText(owner, path + "/Text", text);
        Object& button = owner.NeedChild(path);
        // Both buttons are connected, but one without a text is hidden. The connection is kept in
        // the button's own life and ends with it.
        button.SetActive(!text.empty());
        button.Life() += button.Need<Button>().clicked.Connect([answer, type] { answer(type); });
    }
}

} // namespace

void MessageWindow::SetArgs(const Args& args) {
    Fill(Owner(), args, [this](DialogButtonType answer) { CloseWith(answer); });
}

MessageWindow* ShowMessage(const std::string& windowId, const Message& message) {
    // Null too when the identifier belongs to a window of another class.
    return dynamic_cast<MessageWindow*>(Service<IWindowManager>().ShowWindow(windowId, message, {}));
}

SceneMessage& SceneMessage::Show(const Message& message, std::function<void()> confirmed) {
    auto& window = Service<Templates>().Instantiate("Windows/Message").Add<SceneMessage>();
    Fill(window.Owner(), message, [&window, confirmed = std::move(confirmed)](DialogButtonType answer) {
        // A second tap while the window is closing ends here, which keeps `confirmed` to a single
        // run. CloseMe comes first, so the window is already on its way out when `confirmed` runs.
        if (window.Closed() || window.IsClosing()) return;
        window.CloseMe();
        if (answer == DialogButtonType::Yes && confirmed) confirmed();
    });
    return window;
}

} // namespace Purrfold
