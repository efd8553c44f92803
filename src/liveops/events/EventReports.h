// What reports say of the windows of an event.
#pragma once

#include "liveops/WindowStay.h"
#include "liveops/events/WorldEvent.h"
#include "state/outside/GameLogging.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

inline void ReportEventWindow(std::string_view report, const EventState& event, WorldEvent::OpenedBy by,
                              std::string_view exit, const WindowStay& stay) {
    Service<IGameLogging>().OnAnyEvent(
        report, {{"event_name", event.Name},
                 {"cat_power", std::int64_t(Player().CatPower())},
                 {"stars", std::int64_t(Player().StarCount())},
                 {"open_type", std::string(by == WorldEvent::OpenedBy::Game ? "auto" : "manual")},
                 {"exit_type", std::string(exit)},
                 {"seconds", std::int64_t(stay.Seconds())}});
}

} // namespace Purrfold
