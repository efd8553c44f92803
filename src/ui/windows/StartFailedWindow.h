// Says why the game can't start; closing it means another try.
#pragma once

#include "framework/windows/Popup.h"

namespace Purrfold {

class StartFailedWindow final : public Popup<StartFailedWindow> {
public:
    static constexpr const char* Id = "StartFailedWindow";
    struct Args {
        std::string reason;
    };
    void SetArgs(const Args& args) {
        SetText("Window/Body/Reason", args.reason);
        OnClick("Window/Buttons/Retry", [this] { CloseWith(DialogButtonType::Ok); });
    }
};

} // namespace Purrfold
