/*
 * Ties the small windows to their layouts and fills them in. Each SetArgs writes the texts and
 * connects the buttons to CloseWith, whose value says what was chosen.
 */
#include "app/windows/GameWindows.h"

#include "engine/ui/Label.h"
#include "framework/windows/WindowManager.h"

namespace Purrfold {

void RegisterGameWindows(WindowManager& windows) {
    windows.Register<MessageWindow>("Windows/Message");
    windows.Register<StartFailedWindow>("Windows/StartFailed");
}

void MessageWindow::SetArgs(const Args& args) {
    const auto setText = [this](std::string_view path, const std::string& text) {
        Owner().Child(path)->Need<Label>().SetText(text);
    };
    setText("Window/Title/Text", args.title);
    setText("Window/Body/Text", args.text);
    for (const auto& [name, text, answer] : {std::tuple("Yes", args.yes, DialogButtonType::Yes),
                                             std::tuple("No", args.no, DialogButtonType::No)}) {
        const std::string path = std::string("Window/Buttons/") + name;
        setText(path + "/Text", text);
        // A button without text is hidden, so a plain message can pass one text and leave the
        // other empty.
        Owner().Child(path)->SetActive(!text.empty());
        // The answer is copied into the handler, since the loop's own is gone when the click
        // comes.
        OnClick(path, [this, answer = answer] { CloseWith(answer); });
    }
    OnClick("Window/Close", [this] { CloseWith(DialogButtonType::Cancel); });
}

void StartFailedWindow::SetArgs(const Args& args) {
    Owner().Child("Window/Body/Reason")->Need<Label>().SetText(args.reason);
    OnClick("Window/Buttons/Retry", [this] { CloseWith(DialogButtonType::Ok); });
}

} // namespace Purrfold
