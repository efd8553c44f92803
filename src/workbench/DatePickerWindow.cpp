/*
 * Lets someone type or step an hour, minute, day, month and year, and makes that local moment the
 * one the game plays on. SetArgs fills the five fields with the current time and connects the
 * buttons. The text fields hold the only copy of the choice: Turn and ChangeDate parse it again
 * through Read. ChangeDate hands the numbers to DateOf, and a refusal at any step goes to the
 * problem line while the window stays open.
 */
#include "workbench/DatePickerWindow.h"

#include "app/GameLoop.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "state/Clock.h"
#include "workbench/PresentDay.h"

#include <charconv>
#include <ctime>

namespace Purrfold {

namespace {

struct DateField {
    const char* name;
    int min, max;
};
// Indexed by DateInterval, so the rows must keep the order of that enum. Both bounds belong to the
// range, and each name is also a part of the field's path in the window.
constexpr DateField dateFields[] = {
    {"Hour", 0, 23}, {"Minute", 0, 59}, {"Day", 1, 31}, {"Month", 1, 12}, {"Year", 1970, 2050}};

std::string FieldPathOf(int interval) {
    return std::string("Window/Body/Fields/") + dateFields[interval].name;
}

} // namespace

void DatePickerWindow::SetArgs(const Args&) {
    const std::time_t now = NowSeconds();
    std::tm local{};
    ::localtime_r(&now, &local);
    // tm counts months from 0 and years from 1900: 11 and 125 become month 12 of 2025.
    const int parts[] = {local.tm_hour, local.tm_min, local.tm_mday, local.tm_mon + 1, local.tm_year + 1900};
    for (int i = 0; i < DateIntervals; ++i) {
        const auto interval = DateInterval(i);
        Write(interval, parts[i]);
        OnClick(FieldPathOf(i) + "/Less", [this, interval] { Turn(interval, -1); });
        OnClick(FieldPathOf(i) + "/More", [this, interval] { Turn(interval, 1); });
    }
    OnClick("Window/Buttons/Change", [this] { ChangeDate(); });
}

std::optional<int> DatePickerWindow::Read(DateInterval interval) const {
    const std::string& text = Owner().NeedChild(FieldPathOf(interval) + "/Value").Need<TextField>().Text();
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops at the first character that is no digit without an error, so the end is
    // compared too: "12a" is refused. Empty text and numbers too large for an int come back as
    // errors.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

void DatePickerWindow::Write(DateInterval interval, int value) {
    Owner().NeedChild(FieldPathOf(interval) + "/Value").Need<TextField>().SetText(std::to_string(value));
}

void DatePickerWindow::Turn(DateInterval interval, int by) {
    const auto& [name, min, max] = dateFields[interval];
    const auto value = Read(interval);
    if (!value) return SetText("Window/Body/Problem", std::string(name) + " is no number");
    // Wraps round inside the field and carries nothing to its neighbours: hour 23 plus 1 gives 0,
    // minute 0 less 1 gives 59.
    Write(interval, *value + by < min ? max : *value + by > max ? min : *value + by);
}

Purrfold::Result<WallTime> DatePickerWindow::DateOf(const int (&parts)[DateIntervals]) {
    std::tm date{};
    date.tm_hour = parts[Hour];
    date.tm_min = parts[Minute];
    date.tm_mday = parts[Day];
    date.tm_mon = parts[Month] - 1;
    date.tm_year = parts[Year] - 1900;
    // Leaves it to mktime to find out whether summer time holds on that date.
    date.tm_isdst = -1;
    // Has to come before mktime, which would carry an hour 24 over into the next day.
    for (int i = 0; i < DateIntervals; ++i)
        if (parts[i] < dateFields[i].min || parts[i] > dateFields[i].max)
            return Failure{std::string(dateFields[i].name) + " " + std::to_string(parts[i]) +
                           " does not exist"};
    const std::time_t seconds = std::mktime(&date); // moves the 31st of April on to May
    // mktime has rewritten date by now: for 31 April tm_mday is 1, which differs from the 31 asked
    // for.
    if (date.tm_mday != parts[Day]) return Failure{"this month has no such day"};
    return WallTime{std::int64_t(seconds) * 1000};
}

void DatePickerWindow::ChangeDate() {
    int parts[DateIntervals];
    for (int i = 0; i < DateIntervals; ++i) {
        const auto value = Read(DateInterval(i));
        if (!value) return SetText("Window/Body/Problem", std::string(dateFields[i].name) + " is no number");
        parts[i] = *value;
    }
    const auto date = DateOf(parts);
    if (!date) return SetText("Window/Body/Problem", date.Reason());
    // With the toggle on, the date is set at once and the program is asked to end; otherwise the
    // running game reloads on that date.
    if (Owner().NeedChild("Window/Body/Quit/Toggle").Need<Toggle>().IsOn()) {
        Service<PresentDay>().Set(*date);
        Service<ProgramEnd>().isWanted = true;
    } else if (!PresentDay::PlayOn(*date)) {
        return SetText("Window/Body/Problem", "not now: the game is on its way to another place");
    }
    Close();
}

} // namespace Purrfold
