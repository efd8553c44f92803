// Shows what was planned in the player's desktop session: the game itself while it runs, and after its end a
// timer of the session that starts the program with `--notices`.
#pragma once

#include "device/notifications/LocalNotifications.h"

#include "engine/base/Connection.h"
#include "engine/device/Desktop.h"

namespace Purrfold {

class DesktopNotifications final : public LocalNotifications {
public:
    void Schedule(std::vector<LocalNotification> planned) override;
    void CancelAll() override;
    void LeaveToDesktop() override;

private:
    void ShowDue();

    Desktop::Notices _notices;
    Connection _watching;
};

// The program's other end: shows what is due, and stays until the player has looked at it; a click opens the
// game. Needs no game.
int ShowLeftNotices();

} // namespace Purrfold
