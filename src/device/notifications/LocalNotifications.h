// Notifications of the desktop, shown at a time. This one only keeps them, for whoever wants to read what is
// planned; `DesktopNotifications` shows them.
#pragma once

#include "engine/base/Signal.h"
#include "engine/time/Clocks.h"

#include <string>
#include <vector>

namespace Purrfold {

struct LocalNotification {
    std::string title, text;
    WallTime time;       // by the device's clock
    int badge = 0;       // its place among those that are planned, from 1
    std::string payload; // JSON, comes back when it is shown
};

class LocalNotifications {
public:
    virtual ~LocalNotifications() = default;
    virtual void Schedule(std::vector<LocalNotification> planned) { _planned = std::move(planned); }
    virtual void CancelAll() { _planned.clear(); } // also those on screen
    // The game ends: somebody else has to show them from now on.
    virtual void LeaveToDesktop() {}

    const std::vector<LocalNotification>& Planned() const { return _planned; }
    Signal<const LocalNotification&> received; // while the game runs

protected:
    std::vector<LocalNotification> _planned;
};

} // namespace Purrfold
