// The game's small windows: a message, a question, a start that failed.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class WindowManager;

void RegisterGameWindows(WindowManager& windows);

// A title, a text, and one or two buttons. Texts are ready to show.
class MessageWindow final : public Popup<MessageWindow> {
public:
    static constexpr const char* Id = "MessageWindow";
    struct Args {
        std::string title, text;
        std::string yes, no; // an empty one has no button
    };
    void SetArgs(const Args& args);
};

class StartFailedWindow final : public Popup<StartFailedWindow> {
public:
    static constexpr const char* Id = "StartFailedWindow";
    struct Args {
        std::string reason;
    };
    void SetArgs(const Args& args);
};

} // namespace Purrfold
