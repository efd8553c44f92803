// One helper in their window: still to be unlocked, resting, or at work.
#pragma once

#include "data/formats/StuffMoney.h"
#include "engine/scene/Component.h"
#include "state/entities/AutomergerState.h"

namespace Purrfold {

class AutomergerCard final : public Component {
public:
    enum class Status { PAUSED, ACTIVE, LOCKED };

    void Init(const AutomergerTypeSettings& type, std::shared_ptr<AutomergerState> automerger);
    Signal<const std::shared_ptr<AutomergerState>&> settingsAsked;
    Signal<> followed; // the player wants to see it on the board

private:
    void UpdateView(Status status);
    void ShowExperience();
    void ShowLocked();
    void ActivateStatus(Status status);
    void Follow();
    void OnClickBuy();
    Task<> AskAndBuy();
    void OnClickStart();
    void OnClickFollow();
    void ShowLockedAnimation();
    void ShowLockBreakAnimation();

    const AutomergerTypeSettings* _type = nullptr;
    std::shared_ptr<AutomergerState> _automerger; // none while locked
    std::vector<Object*> _locks;
    bool _isFirstView = true;
    Connection _asking; // whether he pays
    Lifetime _following;
};

} // namespace Purrfold
