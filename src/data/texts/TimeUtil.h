// Short texts for spans of time: countdowns, timers, how long something takes.
#pragma once

#include "engine/time/Clocks.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Purrfold {

class TimeUtil {
public:
    static constexpr float SEC = 1, SEC_MIN = 60, MS_IN_SEC = 1000, SEC_IN_HOUR = 3600, SEC_IN_DAY = 86400;

    //                    75 s     1 h 2 min 5 s   1 day 2 h 3 min
    enum class TimeUtilFormat {
        DEFAULT = 0,    // 01:15    01:02:05        1 day 02:03
        SHORT = 1,      // 01:15    01:02           1d 2h
        SHORT_TEXT = 2, // 1m 15s   1h 2m           1d 2h
        SINGLE = 3      // 1m       1h              1d
    };

    // In the player's language. A negative span is written without its sign.
    static std::string Format(double seconds, TimeUtilFormat format = TimeUtilFormat::DEFAULT);

    // How many seconds the developers' date lies ahead of the device's. Only their tools follow it.
    static std::int64_t PresentTimeOffset();
    static void SetPresentTime(WallTime present);
};

// The words for layouts.
const std::vector<std::pair<std::string_view, TimeUtil::TimeUtilFormat>>& WordsOf(TimeUtil::TimeUtilFormat);

} // namespace Purrfold
