// A moment by the server's clock, in UTC: the one time that events, seasons and offers go by. Dates in tables
// are of this type too, so that the two compare.
#pragma once

#include <compare>
#include <cstdint>

namespace Purrfold {

struct ServerTime {
    std::int64_t unixMilliseconds = 0;

    auto operator<=>(const ServerTime&) const = default;

    // The last moment of the year 9999: "never", where a table gives no date.
    static constexpr ServerTime Never() { return {253402300799999}; }
    constexpr bool IsNever() const { return *this == Never(); }

    constexpr std::int64_t UnixSeconds() const { return unixMilliseconds / 1000; }
    static constexpr ServerTime FromUnixSeconds(std::int64_t seconds) { return {seconds * 1000}; }

    // Stops at Never instead of running past it.
    constexpr ServerTime PlusSeconds(std::int64_t seconds) const {
        const std::int64_t room = (Never().unixMilliseconds - unixMilliseconds) / 1000;
        return seconds > room ? Never() : ServerTime{unixMilliseconds + seconds * 1000};
    }
    constexpr ServerTime PlusDays(std::int64_t days) const {
        constexpr std::int64_t mostDays = 4'000'000;
        return days > mostDays ? Never() : PlusSeconds(days * 86400);
    }
};

} // namespace Purrfold
