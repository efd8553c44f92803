// Leads the player through a live event: which of its windows opens when, and what happens on its island. The
// rules and the rewards are those of `EventState`; nothing here gives or takes anything by itself.
//
//     announced -> running -> over: what he missed -> what he got, doubled -> gone
//
// A window only says how it ended; here stands which one follows it.
#pragma once

#include "state/events/EventState.h"

#include <set>

namespace Purrfold {

class Window;
enum class EventWindowState;

class WorldEvent {
public:
    static WorldEvent& Instance() { return Service<WorldEvent>(); }
    WorldEvent();

    // The one whose island the player is on.
    std::shared_ptr<EventState> Event() const;

    enum class OpenedBy { Player, Game };
    static const char* NameOf(OpenedBy by) { return by == OpenedBy::Game ? "auto" : "manual"; }
    // Each is open once at most: nullptr when it is already.
    Window* ShowBattlePass(const std::shared_ptr<EventState>& event, OpenedBy by);
    Window* ShowMissedRewards(const std::shared_ptr<EventState>& event, OpenedBy by);
    Window* ShowAnnounce(const std::shared_ptr<EventState>& event, OpenedBy by);
    // The smaller windows with the free track alone.
    void ShowPlain(const std::shared_ptr<EventState>& event, EventWindowState state);
    void ShowEventSpinWindow(const std::shared_ptr<EventState>& event);
    // Waits for its turn among the windows that a scene begins with, once while the game runs.
    void EnqueueEventSpinWindow(const std::shared_ptr<EventState>& event);

    void Begin(const std::shared_ptr<EventState>& event); // its hour has come while the player looks on
    void Open(const std::shared_ptr<EventState>& event);  // what the player wants who taps its picture
    // What it tells by itself at home, once while the game runs; nullptr when it has nothing to tell.
    Window* Introduce(const std::shared_ptr<EventState>& event);

private:
    void TellOfGifts(const std::shared_ptr<EventState>& event);
    void Arrive();

    std::set<std::string> _eventWasPresent; // windows that have opened by themselves
    std::set<std::string> _missedWasOffered;
    Connection _telling;
    Lifetime _life;
};

} // namespace Purrfold
