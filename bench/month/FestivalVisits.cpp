/*
 * Plays the festivals one after another and prints a table for each, with a line per day: points,
 * rewards received and land still dead. Each festival gets a new Resident, who waits for its start
 * and then visits the island at fixed hours until the event is over. The island's name goes into a
 * set, which keeps NextFestival from choosing it again and so ends the run.
 */
#include "month/FestivalVisits.h"

#include "app/IslandTurns.h"
#include "data/catalogue/EventsLoader.h"
#include "month/Resident.h"
#include "state/events/EventStateList.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <cstdio>
#include <set>

namespace Purrfold {

namespace {

constexpr double hour = 3600;
constexpr double minutes = 10; // a visit, or less when he sees nothing to do

// Takes the first match in the loader's order, which need not be the earliest. Null means that
// none is left.
const EventData* NextFestival(const std::set<std::string>& knownIslands) {
    for (const EventData* event : EventsLoader::Instance().GetAll())
        if (event->IsInFuture() && !knownIslands.contains(event->LevelName)) return event;
    return nullptr;
}

// Until he sees nothing to do for a while.
void VisitIsland(QuietGame& game, const EventData& event) {
    game.Enter(event.LevelName);
    IslandTurns turns;
    constexpr int lull = 15;
    const double end = game.Now() + minutes * 60;
    for (int idle = 0; game.Now() < end && idle < lull && !game.HasLeft();) {
        // An island that hasn't started counts as idle too. One successful act sets the count back
        // to 0, so only 15 idle turns in a row end the visit.
        idle = game.Board().IsStarted() && turns.Act(game.Board()) ? 0 : idle + 1;
        game.Play(Resident::turnSeconds);
    }
    game.Close();
}

std::string VisitOneFestival(const std::set<std::string>& knownIslands, int visitsADay) {
    Resident player(Purse::NeverPays, 3);
    Player().IsCampEnabled = true;
    Player().SetStarCount(10);
    Player().SetCatPower(20);
    const EventData* event = NextFestival(knownIslands);
    if (!event) return {};
    player.game.Wait(double(event->StartDate.UnixSeconds() - NowSeconds()));
    // Comes after the wait, so that the festival has begun when its state is looked up.
    Player().EventStates->UpdateStates();
    const auto state = Player().EventStates->FindByName(event->Name);
    std::printf("\n%s\n%4s %7s %8s %s\n", event->Name.c_str(), "day", "points", "rewards", "land to wake");
    for (int day = 1; event->IsAvailable(); ++day) {
        const double morning = player.game.Now();
        for (int visit = 0; visit < visitsADay; ++visit) {
            VisitIsland(player.game, *event);
            // Visits begin five hours apart: at hours 0, 5 and 10 for three a day. One that
            // overran its slot is followed by no wait.
            player.game.Wait(std::max(0., morning + (visit + 1) * 5 * hour - player.game.Now()));
        }
        player.game.Enter(event->LevelName);
        const int grey = player.game.Board().board.Indexes.DeadFields.Count();
        player.game.Close();
        player.game.Wait(morning + 24 * hour - player.game.Now());
        std::printf(
            "%4d %7d %5d/%d %8d\n", day, state->Progress(),
            int(std::ranges::count_if(state->Rewards, [](const auto& r) { return r.second.Recieved; })),
            int(state->Rewards.size()), grey);
        std::fflush(stdout);
    }
    return event->LevelName;
}

} // namespace

void VisitFestivals(int visitsADay) {
    std::set<std::string> known;
    for (std::string island; !(island = VisitOneFestival(known, visitsADay)).empty();)
        known.insert(island);
}

} // namespace Purrfold
