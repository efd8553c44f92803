// Says why the game can't start, or open a place; closing it means another try.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class StartFailedWindow final : public Popup<StartFailedWindow> {
public:
    static constexpr const char* Id = "StartFailedWindow";
    struct Args {
        std::string reason;
        std::string what = {}, button = {}; // other words than those for the start of the game
    };
    void SetArgs(const Args& args) {
        SetText("Window/Body/Reason", args.reason);
        if (!args.what.empty()) SetText("Window/Body/Text", args.what);
        if (!args.button.empty()) SetText("Window/Buttons/Retry/Text", args.button);
        OnClick("Window/Buttons/Retry", [this] { CloseWith(DialogButtonType::Ok); });
    }
};

} // namespace Purrfold
