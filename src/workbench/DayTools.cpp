// Any day, and all that comes and goes by date.
#include "data/catalogue/EventsLoader.h"
#include "data/catalogue/SeasonsLoader.h"
#include "state/Clock.h"
#include "state/player/PlayerJState.h"
#include "state/save/Json.h"
#include "state/save/PlayerPersistence.h"
#include "workbench/DatePickerWindow.h"
#include "workbench/PresentDay.h"
#include "workbench/ShowTool.h"
#include "workbench/Tool.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Both are in seconds, the unit of GoOn and PlusSeconds, while WallTime counts milliseconds.
constexpr std::int64_t hour = 3600, day = 24 * hour;

// Counts from Now() and not from the device's date, so 2 hours at 10:00 lead to 12:00 of the day
// being played.
void GoOn(std::int64_t seconds) {
    PresentDay::PlayOn({Now().unixMilliseconds + seconds * 1000});
}

// What it asks of the player is given to him; the first day is 1, the day of the announcement 0.
template <class Occasion> void Visit(const Occasion& occasion, int number) {
    PlayerJState& player = Player();
    player.IsCampEnabled = true;
    // The larger value wins, so a player who already has more than the occasion asks for loses
    // nothing.
    player.SetStarCount(std::max(player.StarCount(), occasion.StarsToEnable));
    player.SetCatPower(std::max(player.CatPower(), occasion.CatPower));
    // Lands one hour into the chosen day: number 1 is the start plus 3600 seconds, number 3 the
    // start plus 176400, and 0 is 23 hours before the start.
    PresentDay::PlayOn({occasion.StartDate.PlusSeconds((number - 1) * day + hour).unixMilliseconds});
}

std::string DateOf(ServerTime time) {
    // The first ten characters of an ISO 8601 time are its date, as in 2025-12-25.
    return ToIso8601(UtcDate(time)).substr(0, 10);
}

const char* WhenIs(ServerTime end) {
    return end < Now() ? ", over" : "";
}

// The use keeps a reference to the occasion, so the occasion must outlive the tool. The note
// begins with the date, which DayTools relies on for sorting.
template <class Occasion> void Offer(Tools& tools, const Occasion& occasion, const std::string& picture) {
    tools.push_back({.name = occasion.Name,
                     .note = DateOf(occasion.StartDate) + WhenIs(occasion.EndDate),
                     .picture = picture,
                     .use = [&occasion](int number) { Visit(occasion, number); },
                     .then = Tool::Then::Closes});
}

} // namespace

Tools DayTools() {
    using enum Tool::Then;
    Tools tools{{.name = "Choose a date",
                 .note = "now " + DateOf(Now()),
                 .picture = "hud_calendar",
                 .use = [](int) { ShowTool<DatePickerWindow>(); }},
                {.name = "Real date",
                 .picture = "hud_home",
                 .use = [](int) { PresentDay::PlayToday(); },
                 .then = Closes},
                {.name = "Hours later",
                 .picture = "ui_icon_timer",
                 .use = [](int count) { GoOn(count * hour); },
                 .then = Closes},
                {.name = "Days later",
                 .picture = "ui_icon_next",
                 .use = [](int count) { GoOn(count * day); },
                 .then = Closes}};
    for (const EventData* festival : EventsLoader::Instance().GetAll())
        Offer(tools, *festival, festival->CampImage.Name());
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
        Offer(tools, *season, season->Icon);
    // What comes next stands first.
    constexpr int others = 4;
    // Skips the four fixed tools above, so others must grow with that list. False sorts before
    // true, which puts finished occasions last; within each group the notes compare as text, and
    // since they start with year, month and day this is the order of the dates. Equal notes keep
    // the loaders' order.
    std::stable_sort(tools.begin() + others, tools.end(), [](const Tool& a, const Tool& b) {
        return std::pair(a.note.ends_with("over"), a.note) < std::pair(b.note.ends_with("over"), b.note);
    });
    return tools;
}

} // namespace Purrfold
