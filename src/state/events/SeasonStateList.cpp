/*
 * Keeps the player's season states in step with the season table and the clock. UpdateStates drops
 * the states whose season has left the table, ends those past their date, adds the available ones
 * and sets a timer that calls it again at the next start or end. Announce comes last, because it
 * looks for the current season in the finished list and opens at most one window.
 */
#include "state/events/SeasonStateList.h"

#include "data/catalogue/SeasonsLoader.h"
#include "state/Clock.h"
#include "state/outside/GameWindows.h"
#include "state/outside/Reporting.h"
#include "state/outside/SeasonQuests.h"

#include <set>

namespace Purrfold {

namespace {

// Each season is announced once in a run, whichever player is loaded.
struct ShownAnnouncements {
    std::set<std::string> seasons;
};

void TellCurrentSeason(const SeasonState& season) {
    SetUserProperty("current_season", LogValue(season.Name));
    season.SetUserLoggingProperty();
}

bool IsAvailable(const SeasonState& season) {
    const SeasonData* proto = season.Proto();
    return proto && proto->IsAvailable();
}

// When the next season starts or ends.
ServerTime NextChange(ServerTime now) {
    // Only strictly later moments count, so an update that runs exactly at a change doesn't set
    // its timer to that same moment. With seasons from 10 to 20 and from 20 to 30, the answer at
    // 15 is 20, and at 20 it is 30.
    ServerTime next = ServerTime::Never();
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll())
        for (const ServerTime change : {season->StartDate, season->EndDate})
            if (change > now) next = std::min(next, change);
    return next;
}

} // namespace

void SeasonStateList::UpdateStates() {
    // Both are worked out anew below, and stay false unless a season lacks just the stars or just
    // the cat power.
    _needUpdateOnStars = _needUpdateOnCatPower = false;
    const auto held = Items(); // a copy: those that nobody knows any more go
    for (const auto& season : held) {
        if (IsAvailable(*season)) TellCurrentSeason(*season);
        if (!season->Proto()) {
            Remove(season);
            continue;
        }
        // The ended season stays in the list with its claimed quests. Should the clock go back,
        // Contains still finds it below, and no fresh state with unclaimed rewards is made.
        if (season->HasEnded()) season->ProceedRemove();
    }
    for (const SeasonData* season : SeasonsLoader::Instance().GetAll()) {
        if (season->IsAvailable()) {
            if (!Contains(season->Name)) Add(season->Name);
        } else if (season->OnlyNeedStars()) {
            _needUpdateOnStars = true;
        } else if (season->OnlyNeedCatPower()) {
            _needUpdateOnCatPower = true;
        }
    }
    if (const ServerTime next = NextChange(Now()); !next.IsNever())
        _nextChange = CallAt(next, [this] { UpdateStates(); });
    Announce();
}

void SeasonStateList::Announce() {
    auto& shown = Service<ShownAnnouncements>().seasons;
    auto& windows = Service<GameWindows>();
    Service<SeasonQuests>().InitQuests();
    if (const auto current = GetCurrent()) {
        // Insert tells whether the name was new, so repeated updates open the window once. In a
        // later run it opens again, until AnnounceShown is set.
        if (!current->AnnounceShown && shown.insert(current->Name).second)
            windows.ShowSeasonAnnounce(current->Name + "_season");
        return;
    }
    const SeasonData* next = SeasonsLoader::Instance().GetAnnounced();
    // Insert must be the last condition, because it marks the season as shown. The set is shared
    // with the current season, so one announced ahead isn't announced again when it starts in the
    // same run.
    if (!next || Contains(next->Name) || !shown.insert(next->Name).second) return;
    windows.ShowSeasonAnnounce(next->Name + "_season");
    AnnouncedEvent();
}

void SeasonStateList::Add(const std::string& name) {
    if (!SeasonsLoader::Instance().Get(name)) return LogError("[SeasonStateList] Unknown event " + name);
    if (Contains(name))
        return LogWarning("[SeasonStateList] Event with name: " + name + " is exist and was ignored.");
    const auto season = std::make_shared<SeasonState>(name);
    Add(season);
    LogInfo("[SeasonStateList] Event added with name: " + name);
    // The loop over the held seasons in UpdateStates ran before this one existed, so its
    // properties are set here.
    TellCurrentSeason(*season);
}

bool SeasonStateList::Contains(std::string_view name) const {
    return Find([&](const auto& season) { return season->Name == name; }) != nullptr;
}

std::shared_ptr<SeasonState> SeasonStateList::GetCurrent() const {
    const auto* found = Find([](const auto& season) { return IsAvailable(*season); });
    return found ? *found : nullptr;
}

// Goes by the dates alone, while GetCurrent asks for availability, which can also fail for want of
// stars or cat power. The start belongs to the season and the end doesn't, so of two adjoining
// seasons only the later one runs at the moment of change, in line with HasEnded.
std::shared_ptr<SeasonState> SeasonStateList::GetRunning() const {
    const ServerTime now = Now();
    const auto* found = Find([&](const auto& season) {
        const SeasonData* proto = season->Proto();
        return proto && proto->StartDate <= now && now < proto->EndDate;
    });
    return found ? *found : nullptr;
}

} // namespace Purrfold
