/*
 * Turns moments, kept as milliseconds since 1970 in UTC, into ISO 8601 text and back, and pulls
 * moments that lie ahead of the clock back to now. Both ToIso8601 overloads share WithoutZone and
 * differ in the zone they append. ParseIso8601 accepts either form and brings it to UTC.
 */
#include "state/Clock.h"
#include "state/save/Json.h"

#include <chrono>
#include <cstdio>

namespace Purrfold {

using namespace std::chrono;

namespace {

std::string WithoutZone(std::int64_t unixMilliseconds) {
    const sys_time<milliseconds> time{milliseconds(unixMilliseconds)};
    // floor goes to the earlier day even before 1970, so the time of day is never negative: -1 ms
    // becomes 1969-12-31T23:59:59.999.
    const auto day = floor<days>(time);
    const year_month_day ymd{day};
    const hh_mm_ss clock{time - day};
    char text[48];
    int length = std::snprintf(text, sizeof text, "%04d-%02u-%02uT%02d:%02d:%02d", int(ymd.year()),
                               unsigned(ymd.month()), unsigned(ymd.day()), int(clock.hours().count()),
                               int(clock.minutes().count()), int(clock.seconds().count()));
    std::string iso(text, std::size_t(length));
    if (const int rest = int(clock.subseconds().count())) {
        length = std::snprintf(text, sizeof text, ".%03d", rest);
        iso.append(text, std::size_t(length));
        // 500 ms is written as ".500" and cut to ".5", 50 ms as ".050" and cut to ".05". The loop
        // stops before the point because rest is not zero.
        while (iso.back() == '0')
            iso.pop_back();
    }
    return iso;
}

} // namespace

void NotAfterNow(std::int64_t& serverSeconds) {
    UtcDate date(ServerTime::FromUnixSeconds(serverSeconds));
    NotAfterNow(date);
    serverSeconds = ServerTime(date).UnixSeconds();
}
void NotAfterNow(UtcDate& date) {
    // A clock that shows a day before the game was made has lost its time: it must not shorten what was
    // bought for some days.
    constexpr ServerTime madeAfter = ServerTime::FromUnixSeconds(1704067200); // 2024
    const ServerTime now = Now();
    // The date is only ever lowered. When the clock itself can't be believed, it stays as it was.
    if (now >= madeAfter) date.unixMilliseconds = std::min(date.unixMilliseconds, now.unixMilliseconds);
}

std::string ToIso8601(UtcDate date) {
    // The earliest date carries no zone: it is nobody's moment.
    return WithoutZone(date.unixMilliseconds) + (date.unixMilliseconds == UtcDate::Earliest ? "" : "Z");
}

std::string ToIso8601(OffsetDate date) {
    return WithoutZone(date.unixMilliseconds) + "+00:00";
}

Result<UtcDate> ParseIso8601(std::string_view view) {
    const std::string text(view);
    int y = 0, mo = 0, d = 0, h = 0, mi = 0, s = 0, used = 0;
    // %n is not counted in the result of sscanf, so six means that all numbers were read; used
    // then tells where the fraction or zone begins.
    if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d%n", &y, &mo, &d, &h, &mi, &s, &used) != 6 ||
        used == 0)
        return Failure{"\"" + text + "\" is no date"};
    const year_month_day ymd{year(y), month(unsigned(mo)), day(unsigned(d))};
    // ok() refuses days such as 30 February. A second of 60 passes and runs over into the next
    // minute.
    if (!ymd.ok() || h > 23 || mi > 59 || s > 60) return Failure{"\"" + text + "\" is no date"};
    std::int64_t milliseconds = 0;
    std::size_t at = std::size_t(used);
    if (at < text.size() && text[at] == '.') {
        // Each digit weighs a tenth of the one before: ".5" gives 500. After three digits the
        // scale is 0, so ".1234" gives 123 and longer fractions are cut, not rounded.
        int scale = 100;
        for (++at; at < text.size() && text[at] >= '0' && text[at] <= '9'; ++at, scale /= 10)
            milliseconds += (text[at] - '0') * scale;
    }
    // Stays 0 for "Z" and for a text without a zone, so both are taken as UTC.
    int offset = 0; // minutes ahead of UTC
    int offsetHours = 0, offsetMinutes = 0;
    if (at < text.size() && (text[at] == '+' || text[at] == '-') &&
        std::sscanf(text.c_str() + at + 1, "%2d:%2d", &offsetHours, &offsetMinutes) == 2)
        offset = (text[at] == '-' ? -1 : 1) * (offsetHours * 60 + offsetMinutes);
    // The offset is subtracted to get back to UTC: 12:00 at +02:00 has an offset of 120 minutes,
    // which takes off 7200 seconds and gives 10:00.
    const auto seconds =
        sys_days(ymd).time_since_epoch().count() * 86400LL + h * 3600 + (mi - offset) * 60 + s;
    return UtcDate(ServerTime{seconds * 1000 + milliseconds});
}

} // namespace Purrfold
