/*
 * Writes spans of time as clocks or as numbers with translated units, and keeps the offset of the
 * developers' date. Format splits the span once and then picks a layout by its size and the format
 * asked for. The offset is held in a service for the run and in the Preferences between runs.
 */
#include "data/texts/TimeUtil.h"

#include "data/formats/TextTemplate.h"
#include "data/texts/TranslateManager.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/files/Preferences.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <optional>
#include <stdexcept>

namespace Purrfold {

namespace {

struct Span {
    std::int64_t days, hours, minutes, seconds;
};

Span Split(double value) {
    // Rounding to milliseconds first keeps a value just under a whole second from losing it:
    // 59.9996 becomes 60000 ms, thus 60 seconds and not 59.
    const double milliseconds = std::abs(std::round(value * 1000));
    // Written as a negation so that NaN, which fails every comparison, is refused too. The limit
    // keeps the cast below within 64 bits.
    if (!(milliseconds < 9e18)) throw std::invalid_argument("[TimeUtil] that is no span of time");
    const std::int64_t seconds = std::int64_t(milliseconds) / 1000;
    // 93784 seconds are 1 day, 2 hours, 3 minutes and 4 seconds.
    return {seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60};
}

std::string TwoDigits(std::int64_t number) {
    return (number < 10 ? "0" : "") + std::to_string(number);
}

std::string Counted(std::int64_t number, std::string_view unit) {
    return std::to_string(number) + Service<ITranslateManager>().Get(unit);
}

constexpr const char* offsetKey = "demo_time_offset";
struct PresentOffset {
    std::optional<std::int64_t> seconds;
};

} // namespace

std::string TimeUtil::Format(double value, TimeUtilFormat format) {
    const Span span = Split(value);
    const std::string clock = TwoDigits(span.minutes) + ":" + TwoDigits(span.seconds);
    // Below one second each format gives the clock, so 0.5 is "00:00" even for SINGLE.
    if (value < SEC) return clock;

    const bool isDays = value >= SEC_IN_DAY, isHours = !isDays && value >= SEC_IN_HOUR;
    // Lambdas, so that only the units a layout shows are translated.
    const auto days = [&] { return Counted(span.days, "short_days"); };
    const auto hours = [&] { return Counted(span.hours, "short_hours"); };
    const auto minutes = [&] { return Counted(span.minutes, "short_minutes"); };
    const auto seconds = [&] { return Counted(span.seconds, "short_seconds"); };
    switch (format) {
    case TimeUtilFormat::DEFAULT:
        if (isDays) {
            // Plural takes an int, so the count is capped for choosing the word; the number
            // written is the full one.
            const int count = int(std::min<std::int64_t>(span.days, INT_MAX));
            const std::string word =
                TextTemplate::Plural(count, Service<ITranslateManager>().Get("plural_days"));
            return std::to_string(span.days) + " " + word + " " + TwoDigits(span.hours) + ":" +
                   TwoDigits(span.minutes);
        }
        return isHours ? TwoDigits(span.hours) + ":" + clock : clock;
    case TimeUtilFormat::SHORT:
        if (isDays) return days() + " " + hours();
        return isHours ? TwoDigits(span.hours) + ":" + TwoDigits(span.minutes) : clock;
    case TimeUtilFormat::SHORT_TEXT:
        if (isDays) return days() + " " + hours();
        return isHours ? hours() + " " + minutes() : minutes() + " " + seconds();
    case TimeUtilFormat::SINGLE:
        if (isDays) return days();
        if (isHours) return hours();
        // The rest is dropped, not rounded: 119 seconds are one minute.
        return value >= SEC_MIN ? minutes() : seconds();
    }
    // Reached only by a number that is no value of the enum.
    return clock;
}

std::int64_t TimeUtil::PresentTimeOffset() {
    auto& offset = Service<PresentOffset>().seconds;
    // Read from the Preferences at the first call only; later calls and SetPresentTime use the
    // value held here.
    if (!offset) {
        const auto& stored = Service<Preferences>();
        offset = stored.GetInt(offsetKey);
        LogInfo("TimeUtil PresentTimeOffset: " +
                (stored.Has(offsetKey) ? std::to_string(*offset) : "NOT SPECIFIED"));
    }
    return *offset;
}

void TimeUtil::SetPresentTime(WallTime present) {
    const double ahead = double(present.unixMilliseconds - Service<Clocks>().Wall().unixMilliseconds);
    // Milliseconds are rounded to the nearest second, so 1600 ms ahead is stored as 2. A date in
    // the past gives a negative offset.
    const std::int64_t offset = std::llrint(ahead / 1000);
    // The held value is replaced along with the stored one, or PresentTimeOffset would go on
    // giving the old one.
    Service<PresentOffset>().seconds = offset;
    auto& stored = Service<Preferences>();
    stored.Set(offsetKey, offset);
    stored.Flush();
    LogInfo("TimeUtil set PresetTimeOffset as " + std::to_string(offset));
}

// The parameter has no name because only its type matters: it picks the overload.
const std::vector<std::pair<std::string_view, TimeUtil::TimeUtilFormat>>& WordsOf(TimeUtil::TimeUtilFormat) {
    using enum TimeUtil::TimeUtilFormat;
    static const std::vector<std::pair<std::string_view, TimeUtil::TimeUtilFormat>> words{
        {"default", DEFAULT}, {"short", SHORT}, {"short-text", SHORT_TEXT}, {"single", SINGLE}};
    return words;
}

} // namespace Purrfold
