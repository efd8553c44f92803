// The game begins once the player has accepted its terms. It is asked once; the start waits for the answer,
// so whatever collects anything about the player has to start behind it.
#pragma once

#include "framework/startup/GameService.h"
#include "ui/windows/InstantPopup.h"

namespace Purrfold {

class IGDPRService : public IGameService {
public:
    static bool
    IsAccepted(); // before that nothing about the player leaves the device, nor is it written down
};

class GDPRService final : public GameService<IGDPRService> {
public:
    static constexpr const char* AcceptGDPRKey = "accept_gdpr";
    void Initialize() override;

private:
    Task<> Ask();

    bool _isAsking = false;
    Lifetime _life;
};

// Answers Ok by its button alone.
class GDPRWindow final : public InstantPopup<GDPRWindow> {
public:
    static constexpr const char* Id = "GDPRWindow";
    static constexpr int SortingOrder = 10010; // above all other windows
    using Args = NoArgs;
    void SetArgs(const Args&);

    void OnStarted() override;
};

} // namespace Purrfold
