// Nothing to see: it holds back the unique windows of its group for a while, so that the player can watch the
// board. What he opens himself comes at once.
#pragma once

#include "framework/windows/PassingWindow.h"
#include "framework/windows/WindowManager.h"
#include "ui/windows/InstantPopup.h"

namespace Purrfold {

class EmptyPlaceholderWindow final : public InstantPopup<EmptyPlaceholderWindow>, public PassingWindow {
public:
    static constexpr const char* Id = "EmptyPlaceholderWindow";
    struct Args {
        RealSeconds hideTime{3};
    };
    void SetArgs(const Args& args) { _hideTime = args.hideTime; }
    void OnStarted() override {
        Life() += Service<Scheduler>().After(_hideTime, [this] { Close(); });
    }

private:
    RealSeconds _hideTime{3};
};

} // namespace Purrfold
