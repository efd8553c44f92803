// Shows what was planned in the player's desktop session: the game itself while it runs, and after its end a
// timer of the session that starts the program with `--notices`.
#pragma once

#include "device/notifications/LocalNotifications.h"

#include "engine/base/Connection.h"

#include <cstdint>

namespace Purrfold {

class DesktopNotifications final : public LocalNotifications {
public:
    void Schedule(std::vector<LocalNotification> planned) override;
    void CancelAll() override;
    void LeaveToDesktop() override;

private:
    void ShowDue();

    std::vector<std::uint32_t> _shown;
    Connection _watching;
};

// The program's other end: shows what is due by now. Needs no game.
int ShowLeftNotices();

} // namespace Purrfold
