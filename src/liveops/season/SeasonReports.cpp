#include "liveops/season/SeasonReports.h"

#include "state/outside/GameLogging.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold::SeasonReports {

namespace {

void Tell(std::string_view event, const std::string& season, LogValues values = {}) {
    values["season_name"] = season;
    Service<IGameLogging>().OnAnyEvent(event, values);
}

LogValues Describe(const Visit& visit) {
    return {{"cat_power", std::int64_t(Player().CatPower())},
            {"stars", std::int64_t(Player().StarCount())},
            {"open_type", std::string(visit.isAuto ? "auto" : "manual")},
            {"exit_type", std::string(visit.left)},
            {"window_time", std::int64_t(visit.seconds)}};
}

std::string NameOf(SeasonSubscriptionType pass) {
    constexpr const char* names[] = {"none", "gold", "platinum"};
    return names[int(pass)];
}

} // namespace

void Announced(const std::string& season, const Visit& visit) {
    Tell("[season] window_season_started", season, Describe(visit));
}
void Seen(const std::string& season, const Visit& visit) {
    Tell("[season] window_progress", season, Describe(visit));
}
void ShowcaseSeen(const std::string& season, SeasonSubscriptionType owned) {
    Tell("[season] window_showcase_viewed", season, {{"type", NameOf(owned)}});
}
void PassSeen(const std::string& season, SeasonSubscriptionType owned) {
    Tell("[season] window_pass_viewed", season, {{"type", NameOf(owned)}});
}
void LeftRewardsSeen(const std::string& season) {
    Tell("[season] window_reward_left", season);
}

} // namespace Purrfold::SeasonReports
