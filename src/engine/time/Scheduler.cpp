#include "engine/time/Scheduler.h"

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"

namespace Purrfold {

struct Scheduler::Timer final : Link {
    double due = 0;
    double interval = 0; // 0: fires once
    std::int64_t number = 0;
    Callback callback;

protected:
    // What the callback holds is let go with the connection, not when its time would have come.
    // A callback that cuts its own timer is still running then, so the runner keeps a copy.
    void OnCut() override { callback = nullptr; }
};

struct Scheduler::Sleeper final : Link {
    explicit Sleeper(std::coroutine_handle<> h)
        : handle(h) {}
    const std::coroutine_handle<> handle;
};

bool Scheduler::Later::operator()(const TimerPointer& a, const TimerPointer& b) const {
    return a->due != b->due ? a->due > b->due : a->number > b->number;
}

Scheduler::~Scheduler() {
    for (const auto& task : std::exchange(_kept, {}))
        task->Cut();
}

Connection Scheduler::Add(TimerQueue& queue, double due, double interval, Callback callback) {
    auto timer = std::make_shared<Timer>();
    timer->due = due;
    timer->interval = interval;
    timer->number = ++_counter;
    timer->callback = std::move(callback);
    queue.push(timer);
    return Connection(std::move(timer));
}

Connection Scheduler::After(GameSeconds delay, Callback callback) {
    return Add(_game, (Service<Clocks>().Game() + delay).value, 0, std::move(callback));
}
Connection Scheduler::After(RealSeconds delay, Callback callback) {
    return Add(_real, (Service<Clocks>().Real() + delay).value, 0, std::move(callback));
}
Connection Scheduler::Every(GameSeconds interval, Callback callback) {
    return Add(_game, (Service<Clocks>().Game() + interval).value, interval.value, std::move(callback));
}
Connection Scheduler::Every(RealSeconds interval, Callback callback) {
    return Add(_real, (Service<Clocks>().Real() + interval).value, interval.value, std::move(callback));
}
Connection Scheduler::AfterFrames(int frames, Callback callback) {
    return Add(_frames, double(Service<Clocks>().Frame().value + frames), 0, std::move(callback));
}

void Scheduler::Post(Callback callback) {
    const std::scoped_lock lock(_postedLock);
    _posted.push_back(std::move(callback));
}

std::shared_ptr<Link> Scheduler::Resume(std::coroutine_handle<> waiting) {
    return _ready.emplace_back(std::make_shared<Sleeper>(waiting));
}

void Scheduler::RunDue() {
    std::vector<Callback> posted;
    {
        const std::scoped_lock lock(_postedLock);
        posted.swap(_posted);
    }
    for (const auto& callback : posted)
        Guard("Scheduler", callback);

    const auto& clocks = Service<Clocks>();
    RunReady();
    RunTimers(_game, clocks.Game().value);
    RunTimers(_real, clocks.Real().value);
    RunTimers(_frames, double(clocks.Frame().value));
    RunReady();
}

void Scheduler::RunTimers(TimerQueue& queue, double now) {
    // Taken out first, so that a timer started by a callback waits for the next call.
    std::vector<TimerPointer> due;
    while (!queue.empty() && queue.top()->due <= now) {
        due.push_back(queue.top());
        queue.pop();
    }
    for (const auto& timer : due) {
        if (!timer->IsConnected()) continue;
        const Callback callback = timer->callback;
        if (timer->interval <= 0) timer->Cut();
        Guard("Scheduler", callback);
        if (!timer->IsConnected()) continue;
        // After a stall a repeating timer goes on from now; it does not catch up in a burst.
        timer->due = std::max(timer->due + timer->interval, now);
        queue.push(timer);
    }
}

void Scheduler::RunReady() {
    // Awakened coroutines may wake others: all of them run in this frame.
    while (!_ready.empty()) {
        std::vector<std::shared_ptr<Sleeper>> ready;
        ready.swap(_ready);
        for (const auto& sleeper : ready) {
            if (!sleeper->IsConnected()) continue;
            ++_running;
            sleeper->handle.resume();
            --_running;
            while (_running == 0 && !_ending.empty()) {
                std::vector<Callback> ending;
                ending.swap(_ending);
                for (const auto& end : ending)
                    end();
            }
        }
    }
}

void Scheduler::WhenNoneRuns(Callback endCoroutines) {
    if (_running == 0)
        endCoroutines();
    else
        _ending.push_back(std::move(endCoroutines));
}

} // namespace Purrfold
