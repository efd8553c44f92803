// The live events that the player takes part in, or may.
#pragma once

#include "framework/observe/UniqueEntityList.h"
#include "state/events/EventState.h"

namespace Purrfold {

class EventStateList final : public UniqueEntityList<std::shared_ptr<EventState>> {
public:
    void AfterLoad();
    // Begins what has been announced and drops what is over. Runs at the start, when stars bring a new event,
    // and when the camp sees the next announcement come.
    void UpdateStates();
    bool NeedUpdateOnStars() const { return _needUpdateOnStars; } // an event only waits for them

    using UniqueEntityList::Add;
    void Add(const std::string& name);

    static void NoteFinish(const EventData& event);

    using UniqueEntityList::Contains;
    bool Contains(std::string_view name) const { return FindByName(name) != nullptr; }
    std::shared_ptr<EventState> FindByName(std::string_view name) const;
    // Events of one level follow each other: the one that runs comes before one that only waits for its
    // spins.
    std::shared_ptr<EventState> FindByLevelName(std::string_view levelName) const;
    std::shared_ptr<EventState> GetCurrentLevelEvent() const;
    // Whose points these are: by name, or `EventHere`.
    std::shared_ptr<EventState> FindForPoints(std::string_view name) const;

    void Forget(const std::shared_ptr<EventState>& state); // its island goes, too

private:
    bool _needUpdateOnStars = false;
};

} // namespace Purrfold
