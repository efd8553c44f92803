// A game whose clock the test moves while its timers run.
#pragma once

#include "../StateTest.h"
#include "engine/scene/Stage.h"
#include "online/OnlineService.h"
#include "state/events/EventStateList.h"
#include "state/events/SeasonStateList.h"
#include "state/offers/OffersShowcaseStateList.h"
#include "state/offers/SpecialOfferChainState.h"
#include "state/offers/SpecialOfferStateList.h"

#include <chrono>

namespace Purrfold {

constexpr int Hour = 3600, Day = 24 * Hour;

// Takes the day before the month, as the tables write it, and counts the hour from midnight UTC:
// Date(30, 4, 12) is noon on 30 April 2026.
inline ServerTime Date(int day, int month, int hour = 0, int year = 2026) {
    using namespace std::chrono;
    const sys_days midnight = year_month_day(std::chrono::year(year), std::chrono::month(unsigned(month)),
                                             std::chrono::day(unsigned(day)));
    return {duration_cast<milliseconds>(midnight.time_since_epoch() + hours(hour)).count()};
}

struct LiveTest : StateTest {
    LiveTest() {
        context.Bind<ServerClock>(std::make_unique<SyncedClock>());
        context.Bind<IOnlineService>(std::make_unique<OnlineService>());
    }
    void MoveTo(ServerTime time) {
        Service<Clocks>().SetWall({time.unixMilliseconds});
        Frames();
    }
    // A negative number of seconds turns the clock back.
    void Pass(std::int64_t seconds) { MoveTo(Now().PlusSeconds(seconds)); }
    // The frames have zero length, so pending work gets its turn while the time a test sees
    // changes only through SetWall.
    static void Frames() {
        for (int i = 0; i < 4; ++i)
            Service<Stage>().Frame({0});
    }
    // Closes the game after a save and opens it again.
    PlayerJState& Reload() {
        // The save must come first, or the load would bring back an older state. Tests that
        // imitate a crash call LoadAsync without it.
        Wait(PlayerPersistence::Instance().SaveAsync());
        Wait(PlayerPersistence::Instance().LoadAsync());
        Player().Init();
        Frames();
        return Player();
    }
    template <class Task> static void Wait(Task task) {
        // Stops waiting after 100 rounds of four frames each.
        for (int i = 0; i < 100 && !task.IsFinished(); ++i)
            Frames();
        (void)task.Result();
    }
};

} // namespace Purrfold
