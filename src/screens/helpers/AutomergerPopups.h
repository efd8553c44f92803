// Small popups about helpers: what they are for, who one is, and what it has learnt.
#pragma once

#include "framework/windows/Popup.h"
#include "state/entities/AutomergerState.h"

namespace Purrfold {

class AutomergerHelpWindow final : public Popup<AutomergerHelpWindow> {
public:
    static constexpr const char* Id = "AutomergerHelpWindow";
    using Args = NoArgs;
    void SetArgs(const Args&);
};

struct AutomergerArgs {
    std::shared_ptr<AutomergerState> automerger;
    AutomergerState& Get() const {
        if (!automerger) throw std::invalid_argument("a window about a helper was opened without one");
        return *automerger;
    }
};

class AutomergerInfoWindow final : public Popup<AutomergerInfoWindow> {
public:
    static constexpr const char* Id = "AutomergerInfoWindow";
    using Args = AutomergerArgs;
    void SetArgs(const Args& args);
};

// It has reached another level.
class AutomergerUpgradeWindow final : public Popup<AutomergerUpgradeWindow> {
public:
    static constexpr const char* Id = "AutomergerUpgradeWindow";
    using Args = AutomergerArgs;
    void SetArgs(const Args& args);
};

// The same in slow motion: the old look, a full bar, and out comes the new one.
class AutomergerUpgradeAnimWindow final : public Popup<AutomergerUpgradeAnimWindow> {
public:
    static constexpr const char* Id = "AutomergerUpgradeAnimWindow";
    using Args = AutomergerArgs;
    void SetArgs(const Args& args);

private:
    void ShowAnim();
};

} // namespace Purrfold
