// One present a day, from a calendar that begins anew when it ends. Missed days are not made up for.
#pragma once

#include "engine/base/Connection.h"
#include "engine/base/Signal.h"

namespace Purrfold {

class CalendarRewardManager {
public:
    // Whenever a scene stands, and when the calendar is opened: gives what is due today.
    void Init();
    bool IsReady() const { return _isReady; } // it has looked at least once

    Signal<> received; // shows the calendar, if it is not open

private:
    void CheckCalendarReward();

    bool _isReady = false;
    Connection _midnight;
};

} // namespace Purrfold
