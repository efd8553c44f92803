// A title, a text, a picture if there is one, and one or two buttons. Texts are ready to show.
//
//     auto* window = Service<IWindowManager>().Show<MessageWindow>(
//         {.title = "Sell it?", .text = "It will be gone.", .yes = "Yes", .no = "No"});
//     if (window && co_await window->Closed() == DialogButtonType::Yes) ...
#pragma once

#include "framework/windows/Popup.h"
#include "ui/windows/CommonWindow.h"

namespace Purrfold {

struct Sprite;

struct Message {
    std::string title, text;
    std::string yes, no; // an empty one has no button
    const Sprite* picture = nullptr;
    std::string figure{}; // in place of the picture, such as "cat/ginger"
};

class MessageWindow : public Popup<MessageWindow> {
public:
    static constexpr const char* Id = "MessageWindow";
    using Args = Message;
    void SetArgs(const Args& args);
};

// The same under an identifier of its own, so that others find it open. It is registered like any window:
//
//     windows.Register<MessageWindow>("Windows/Message", "SuperDeadWindow");
MessageWindow* ShowMessage(const std::string& windowId, const Message& message);

// The same again for what a scene has to say by itself: one after another, through the UIManager's queue.
class SceneMessage final : public CommonWindow {
public:
    // `confirmed` runs when the first button was pressed, once.
    static SceneMessage& Show(const Message& message, std::function<void()> confirmed = {});
};

} // namespace Purrfold
