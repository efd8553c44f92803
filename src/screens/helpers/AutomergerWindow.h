// The helpers: all of them side by side, or one with what it may merge.
#pragma once

#include "framework/windows/Popup.h"
#include "state/entities/AutomergerState.h"

namespace Purrfold {

class AutomergerWindow final : public Popup<AutomergerWindow> {
public:
    static constexpr const char* Id = "AutomergerWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);

    void SetAutomergerView(std::shared_ptr<AutomergerState> automerger);
    void SetCommonView();

private:
    void AddCards();
    void AddItemCards();
    void ShowCarrots(bool isAtOnce);
    void ShowExperience(bool isAtOnce);
    void OnClickInfo();

    std::shared_ptr<AutomergerState> _automerger; // of the settings view; none in the common one
    Lifetime _following;
};

} // namespace Purrfold
