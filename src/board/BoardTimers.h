// The board's alarm clock: what happens to items by itself, each at its moment on the server's clock.
//
// Moments live in the saved states; this only wakes whom they belong to. An item that leaves the board takes
// its alarms along.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Signal.h"

#include <functional>
#include <map>
#include <optional>

namespace Purrfold {

class Board;

enum class ItemClock {
    Fade,
    Refill,     // of a store
    Throw,      // a store throws goods onto the board
    Durability, // comes back after cats have collected
    Forgotten,  // it waits for a cat
};

class BoardTimers {
public:
    explicit BoardTimers(Board& board);

    // Unix seconds. An earlier alarm of the same kind is replaced.
    void Set(ItemId item, ItemClock clock, std::int64_t moment, std::function<void()> action);
    void Cancel(ItemId item, ItemClock clock) { _alarms.erase({item, clock}); }
    void CancelAll() { _alarms.clear(); }
    std::optional<std::int64_t> MomentOf(ItemId item, ItemClock clock) const;

    // Does everything that is due, each thing once. The scene calls it all the time.
    void Update();
    // The server's clock jumped back: what waits for it would wait too long.
    Signal<> TurnedBack;

private:
    struct Alarm {
        std::int64_t moment;
        std::function<void()> action;
    };
    Connection _removing;
    std::map<std::pair<ItemId, ItemClock>, Alarm> _alarms;
    std::int64_t _next = 0; // nothing is due before
    std::int64_t _lastUpdate = 0;
};

} // namespace Purrfold
