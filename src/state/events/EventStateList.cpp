#include "state/events/EventStateList.h"

#include "data/catalogue/EventsLoader.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/save/LevelPersistence.h"
#include "state/save/PlayerPersistence.h"

#include <set>

namespace Purrfold {

namespace {

void DeleteBoard(const std::string& levelName) {
    if (levelName.empty()) return;
    Spawn([](std::string name) -> Task<> { co_await LevelPersistence::TryRemove(name); }(levelName))
        .Release();
}

// Whoever is done with an event is done, also when a clock is set back into its time.
std::string FinishOf(const EventData& event) {
    return "finished " + event.Name + " " + std::to_string(event.EndDate.UnixSeconds());
}

void TellCurrentEvent(const std::string& name) {
    SetUserProperty("current_event", LogValue(name));
}

} // namespace

void EventStateList::AfterLoad() {
    const auto events = Items(); // a copy: what they give may change the list
    for (const auto& state : events)
        state->AfterLoad();
}

void EventStateList::UpdateStates() {
    _needUpdateOnStars = false;
    std::set<std::string> awaited; // islands of events that lie ahead by a clock that may be wrong
    const auto held = Items();     // a copy: those that are over go
    for (const auto& state : held) {
        state->LookAtClock();
        if (state->CanBeRemoved())
            state->ProceedRemove();
        else if (state->Proto()->WithinLifeTime())
            TellCurrentEvent(state->Name);
        else if (state->Proto()->IsInFuture() && state->IsClockDoubted())
            awaited.insert(state->Proto()->LevelName);
    }
    for (const EventData* event : EventsLoader::Instance().GetAll()) {
        if (Contains(event->Name) || Player().Counters.GetCounterValue(FinishOf(*event)) > 0) continue;
        if (awaited.contains(event->LevelName)) continue; // it would empty the island
        if (event->WithinLifeTime())
            Add(event->Name);
        else if (event->OnlyNeedStars())
            _needUpdateOnStars = true;
    }
}

void EventStateList::Forget(const std::shared_ptr<EventState>& state) {
    if (!TryRemove(state)) return;
    // The next event may be played on the same level by now: then the board is that one's.
    if (const EventData* proto = state->Proto(); proto && !FindByLevelName(proto->LevelName))
        DeleteBoard(proto->LevelName);
}

void EventStateList::Add(const std::string& name) {
    const EventData* event = EventsLoader::Instance().Get(name);
    if (!event) return LogError("[EventStateList] Unknown event " + name);
    if (Contains(name))
        return LogWarning("[EventStateList] Event with name: " + name + " is exist and was ignored.");
    DeleteBoard(event->LevelName); // every event begins on a fresh one
    Add(std::make_shared<EventState>(name));
    LogInfo("[EventStateList] Event added with name: " + name);
    TellCurrentEvent(name);
}

void EventStateList::NoteFinish(const EventData& event) {
    Player().Counters.SetValue(FinishOf(event), 1);
}

std::shared_ptr<EventState> EventStateList::FindByName(std::string_view name) const {
    const auto* found = Find([&](const auto& state) { return state->Name == name; });
    return found ? *found : nullptr;
}

std::shared_ptr<EventState> EventStateList::FindByLevelName(std::string_view levelName) const {
    std::shared_ptr<EventState> over;
    for (const auto& state : *this) {
        const EventData* event = state->Proto();
        if (!event || event->LevelName != levelName) continue;
        if (event->WithinLifeTime()) return state;
        if (!over) over = state;
    }
    return over;
}

std::shared_ptr<EventState> EventStateList::GetCurrentLevelEvent() const {
    return FindByLevelName(Service<Location>().Level());
}

std::shared_ptr<EventState> EventStateList::FindForPoints(std::string_view name) const {
    return name == EventHere ? GetCurrentLevelEvent() : FindByName(name);
}

} // namespace Purrfold
