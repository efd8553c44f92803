// Wakes what waits: timers and suspended coroutines, all on the main thread, once a frame.
#pragma once

#include "engine/base/Connection.h"
#include "engine/time/Clocks.h"

#include <coroutine>
#include <functional>
#include <memory>
#include <mutex>
#include <queue>
#include <unordered_set>
#include <vector>

namespace Purrfold {

class Scheduler {
public:
    using Callback = std::function<void()>;

    Scheduler() = default;
    ~Scheduler(); // ends the tasks that still run

    // A timer whose time has passed already fires at the next RunDue, never inside the call.
    Connection After(GameSeconds delay, Callback callback);
    Connection After(RealSeconds delay, Callback callback);
    Connection Every(GameSeconds interval, Callback callback);
    Connection Every(RealSeconds interval, Callback callback);
    Connection AfterFrames(int frames, Callback callback);
    Connection NextFrame(Callback callback) { return AfterFrames(1, std::move(callback)); }
    // Runs when this frame's updates are done.
    Connection EndOfFrame(Callback callback) { return AfterFrames(0, std::move(callback)); }

    // From any thread: runs on the main thread at the next RunDue.
    void Post(Callback callback);

    // Wakes a coroutine at the next opportunity, not now. Cutting the link forgets it.
    std::shared_ptr<Link> Resume(std::coroutine_handle<> waiting);

    // Keeps a running task alive that nobody else may hold, until it is let go.
    void Keep(std::shared_ptr<Link> task) { _kept.insert(std::move(task)); }
    void LetGo(const std::shared_ptr<Link>& task) { _kept.erase(task); }

    // The frame loop's call, after the late updates.
    void RunDue();

    // Runs an action that ends coroutines: at once, or when the coroutine that is running now has paused.
    void WhenNoneRuns(Callback endCoroutines);

private:
    struct Timer;
    using TimerPointer = std::shared_ptr<Timer>;
    struct Later {
        bool operator()(const TimerPointer& a, const TimerPointer& b) const;
    };
    using TimerQueue = std::priority_queue<TimerPointer, std::vector<TimerPointer>, Later>;
    struct Sleeper;

    Connection Add(TimerQueue& queue, double due, double interval, Callback callback);
    void RunTimers(TimerQueue& queue, double now);
    void RunReady();

    TimerQueue _game, _real, _frames;
    std::vector<std::shared_ptr<Sleeper>> _ready;
    std::vector<Callback> _ending;
    std::unordered_set<std::shared_ptr<Link>> _kept;
    std::int64_t _running = 0;
    std::int64_t _counter = 0;
    std::mutex _postedLock;
    std::vector<Callback> _posted;
};

} // namespace Purrfold
