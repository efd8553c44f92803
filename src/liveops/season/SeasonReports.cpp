/*
 * Packs a visit to one of the season's windows into the form the game log takes and hands it to
 * IGameLogging; the showcase, pass and lost reward calls pass their arguments straight through.
 */
#include "liveops/season/SeasonReports.h"

#include "engine/base/GameContext.h"
#include "state/outside/Reporting.h"

namespace Purrfold::SeasonReports {

namespace {

// The text in left is copied into a string here, so the report does not depend on how long the
// viewed characters live.
TournamentReport Describe(const std::string& season, const Visit& visit) {
    return {.name = season,
            .openType = visit.isAuto ? "auto" : "manual",
            .exit = std::string(visit.left),
            .seconds = visit.seconds};
}

} // namespace

void Announced(const std::string& season, const Visit& visit) {
    Service<IGameLogging>().OnSeasonAnnouncedWindow(Describe(season, visit));
}
void Seen(const std::string& season, const Visit& visit) {
    Service<IGameLogging>().OnSeasonWindow(Describe(season, visit));
}
void ShowcaseSeen(const std::string& season, SeasonSubscriptionType owned) {
    Service<IGameLogging>().OnSeasonShowcaseWindow(season, owned);
}
void PassSeen(const std::string& season, SeasonSubscriptionType owned) {
    Service<IGameLogging>().OnSeasonBuyWindow(season, owned);
}
void LeftRewardsSeen(const std::string& season) {
    Service<IGameLogging>().OnSeasonLostRewardWindowOpen(season);
}

} // namespace Purrfold::SeasonReports
