// The server's days, which change at midnight, UTC.
#pragma once

#include "state/Clock.h"
#include "state/save/JsonForms.h"

namespace Purrfold {

constexpr std::int64_t SecondsPerDay = 86400;

// Division truncates towards zero, so a negative remainder takes off one more day: -1 gives 0 - 1
// = -1, while -86400 gives -1 - 0 = -1.
constexpr std::int64_t DayOf(std::int64_t unixSeconds) {
    return unixSeconds / SecondsPerDay - (unixSeconds % SecondsPerDay < 0 ? 1 : 0);
}
inline bool IsBeforeToday(const OffsetDate& date) {
    return DayOf(date.unixMilliseconds / 1000) < DayOf(NowSeconds());
}
inline ServerTime NextMidnight() {
    return ServerTime::FromUnixSeconds((DayOf(NowSeconds()) + 1) * SecondsPerDay);
}

} // namespace Purrfold
