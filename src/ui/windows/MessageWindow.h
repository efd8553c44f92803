// A title, a text, and one or two buttons. Texts are ready to show.
//
//     auto* window = Service<IWindowManager>().Show<MessageWindow>({"Sell it?", "It will be gone.", "Yes",
//     "No"}); if (window && co_await window->Closed() == DialogButtonType::Yes) ...
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class MessageWindow final : public Popup<MessageWindow> {
public:
    static constexpr const char* Id = "MessageWindow";
    struct Args {
        std::string title, text;
        std::string yes, no; // an empty one has no button
    };
    void SetArgs(const Args& args);
};

} // namespace Purrfold
