// What reports say of a visit to a window of an event.
#pragma once

#include "liveops/WindowStay.h"
#include "liveops/events/WorldEvent.h"
#include "state/outside/GameLogging.h"

namespace Purrfold {

inline TournamentReport DescribeEventVisit(const EventState& event, WorldEvent::OpenedBy by,
                                           std::string_view exit, const WindowStay& stay) {
    return {.name = event.Name,
            .openType = by == WorldEvent::OpenedBy::Game ? "auto" : "manual",
            .exit = std::string(exit),
            .seconds = stay.Seconds()};
}

} // namespace Purrfold
