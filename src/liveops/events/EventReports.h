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
    const bool isProgress = report == "[event] window_progress";
    Service<IGameLogging>().OnAnyEvent(report,
                                       {{"name", event.Name},
                                        {"type", isProgress ? "EventBattlePassWindow" : "EventAnnounceWindow"},
                                        {"cat_power", Player().CatPower()},
                                        {"stars_count", Player().StarCount()},
                                        {"open_type", by == WorldEvent::OpenedBy::Game ? "auto" : "manual"},
                                        {"exit", exit},
                                        {"step_time", stay.Seconds()}});
}

} // namespace Purrfold
