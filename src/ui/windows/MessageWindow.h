// A title, a text, a picture if there is one, and one or two buttons. Texts are ready to show.
//
//     auto* window = Service<IWindowManager>().Show<MessageWindow>(
//         {.title = "Sell it?", .text = "It will be gone.", .yes = "Yes", .no = "No"});
//     if (window && co_await window->Closed() == DialogButtonType::Yes) ...
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

struct Sprite;

class MessageWindow final : public Popup<MessageWindow> {
public:
    static constexpr const char* Id = "MessageWindow";
    struct Args {
        std::string title, text;
        std::string yes, no; // an empty one has no button
        const Sprite* picture = nullptr;
        std::string figure{}; // in place of the picture, such as "cat/ginger"
    };
    void SetArgs(const Args& args);

private:
    void MakeRoomForPicture();
};

// The same under an identifier of its own, so that others find it open. Registered with `RegisterMessage`.
MessageWindow* ShowMessage(const std::string& windowId, const MessageWindow::Args& args);

} // namespace Purrfold
