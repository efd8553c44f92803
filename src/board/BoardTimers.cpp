/*
 * Holds at most one alarm for each item and clock and runs those whose moment has come. Update
 * first tells TurnedBack if time went backwards, then walks the alarms only once `_next` is
 * reached. An item's removal from the board drops its alarms.
 */
#include "board/BoardTimers.h"

#include "board/Board.h"
#include "state/Clock.h"

#include <limits>

namespace Purrfold {

BoardTimers::BoardTimers(Board& board) {
    _removing = board.OnItemRemoved.Connect([this](const BoardItem& item, ItemRemoveSource) {
        std::erase_if(_alarms, [&](const auto& alarm) { return alarm.first.first == item.Id; });
    });
}

void BoardTimers::Set(ItemId item, ItemClock clock, std::int64_t moment, std::function<void()> action) {
    _alarms[{item, clock}] = {moment, std::move(action)};
    // Cancelling does not raise this again; a moment too early costs just one idle walk.
    _next = std::min(_next, moment);
}

std::optional<std::int64_t> BoardTimers::MomentOf(ItemId item, ItemClock clock) const {
    const auto alarm = _alarms.find({item, clock});
    return alarm == _alarms.end() ? std::nullopt : std::optional(alarm->second.moment);
}

void BoardTimers::Update() {
    const std::int64_t now = NowSeconds();
    if (now < std::exchange(_lastUpdate, now)) TurnedBack();
    if (now < _next) return;
    // What they do may set and cancel others.
    std::vector<std::pair<ItemId, ItemClock>> due;
    for (const auto& [key, alarm] : _alarms)
        if (alarm.moment <= now) due.push_back(key);
    for (const auto& key : due) {
        const auto alarm = _alarms.find(key);
        // An action before this one may have cancelled the alarm or put it off.
        if (alarm == _alarms.end() || alarm->second.moment > now) continue;
        const auto action = std::move(alarm->second.action);
        // Erased before it runs, so that the action can set the same alarm again.
        _alarms.erase(alarm);
        Guard("BoardTimers", action);
    }
    _next = std::numeric_limits<std::int64_t>::max();
    for (const auto& [key, alarm] : _alarms)
        _next = std::min(_next, alarm.moment);
}

} // namespace Purrfold
