// `Task<T>`: work that may pause. It starts at once, inside the call; after a pause it goes on from the
// scheduler on the main thread, never inside the call that ended the pause.
//
//     Task<> Greet(Cat& cat) {
//         co_await Wait(GameSeconds{0.5});
//         cat.Wave();
//     }
//     life += Spawn(Greet(cat));   // ends with `life`
#pragma once

#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/base/Result.h"
#include "engine/time/Scheduler.h"

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <vector>

namespace Purrfold {

template <class T = void> class Task;

namespace TaskDetail {

// Where a coroutine waits. When the coroutine is destroyed while waiting, the wake-up is withdrawn.
class Pause {
public:
    Pause() = default;
    // Its address is handed to promises and task sources, so it can be neither copied nor moved
    // from where the waiting coroutine's frame keeps it.
    Pause(const Pause&) = delete;
    ~Pause() {
        if (_wakeUp) _wakeUp->Cut();
    }
    void SleepUntilWoken(std::coroutine_handle<> handle) { _handle = handle; }
    bool IsWaiting() const { return bool(_handle); }
    // Gives the handle away as it queues it: a second call finds null and does nothing, so one
    // pause can't resume its coroutine twice. The resuming itself is left to Scheduler::RunReady.
    void Wake() {
        if (_handle) _wakeUp = Service<Scheduler>().Resume(std::exchange(_handle, nullptr));
    }

private:
    std::coroutine_handle<> _handle;
    std::shared_ptr<Link> _wakeUp;
};

struct PromiseBase {
    std::exception_ptr failure;
    Pause* awaiter = nullptr;
    std::function<void()> onFinished;

    std::suspend_never initial_suspend() noexcept { return {}; }
    // Stays suspended at the end, so that value and failure outlive the body until the Task
    // destroys the frame. By the time await_suspend runs, the coroutine already counts as done,
    // which Running::Finish needs when onFinished asks HasFailed.
    auto final_suspend() noexcept {
        struct Finish {
            PromiseBase& promise;
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) noexcept {
                if (promise.awaiter) promise.awaiter->Wake();
                if (promise.onFinished) promise.onFinished();
            }
            void await_resume() noexcept {}
        };
        return Finish{*this};
    }
    void unhandled_exception() { failure = std::current_exception(); }
};

template <class T> struct Promise : PromiseBase {
    std::optional<T> value;
    Task<T> get_return_object();
    template <class U> void return_value(U&& result) { value.emplace(std::forward<U>(result)); }
    // Needs a finished task. The value is moved out, so it can be fetched only once, while a
    // failure is thrown again at each call.
    T Take() {
        if (failure) std::rethrow_exception(failure);
        return std::move(*value);
    }
};

template <> struct Promise<void> : PromiseBase {
    Task<void> get_return_object();
    void return_void() {}
    void Take() {
        if (failure) std::rethrow_exception(failure);
    }
};

} // namespace TaskDetail

// Sole owner of a coroutine's frame. A task that was moved from holds null and may only be
// assigned to or destroyed, since the questions below go straight to the handle.
template <class T> class [[nodiscard]] Task {
public:
    using promise_type = TaskDetail::Promise<T>;

    Task(Task&& other) noexcept
        : _handle(std::exchange(other._handle, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(_handle, other._handle);
        return *this;
    }
    // Also ends a coroutine that is paused halfway: its locals go, and with them the Pause that
    // would wake it. One that is running now must not be destroyed, hence Scheduler::WhenNoneRuns
    // in Spawn.
    ~Task() {
        if (_handle) _handle.destroy();
    }

    bool IsFinished() const { return _handle.done(); }
    bool HasFailed() const { return IsFinished() && _handle.promise().failure; }
    // The value, or the exception, of a finished task.
    T Result() {
        if (!IsFinished()) throw std::logic_error("[Task] asked for its result before it ended");
        return _handle.promise().Take();
    }

    auto operator co_await() && {
        struct Awaiter {
            std::coroutine_handle<promise_type> task;
            TaskDetail::Pause pause;
            // If the waiting coroutine goes first, the task must not wake a pause that no longer
            // exists.
            ~Awaiter() {
                if (task.promise().awaiter == &pause) task.promise().awaiter = nullptr;
            }
            bool await_ready() const { return task.done(); }
            void await_suspend(std::coroutine_handle<> waiting) {
                pause.SleepUntilWoken(waiting);
                // There is room for one awaiter; where several coroutines wait for one outcome,
                // TaskSource keeps a list.
                task.promise().awaiter = &pause;
            }
            T await_resume() { return task.promise().Take(); }
        };
        return Awaiter{_handle, {}};
    }
    // Lets a named task be awaited. The cast moves no handle, so the variable still owns the
    // frame, but its value is taken.
    auto operator co_await() & { return std::move(*this).operator co_await(); }

private:
    friend promise_type;
    friend Connection Spawn(Task<void> task);
    explicit Task(std::coroutine_handle<promise_type> handle)
        : _handle(handle) {}

    std::coroutine_handle<promise_type> _handle;
};

template <class T> Task<T> TaskDetail::Promise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<Promise>::from_promise(*this));
}
inline Task<void> TaskDetail::Promise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<Promise>::from_promise(*this));
}

// Lets a task run that nobody awaits: it ends with the connection; an error is logged.
// Released, it runs to its end.
Connection Spawn(Task<void> task);

// A result that somebody else will bring; any number of coroutines may wait for it.
//
//     TaskSource<int> answer;   ...   int x = co_await answer;   ...   answer.Complete(42);
template <class T = Done> class TaskSource {
public:
    TaskSource()
        : _state(std::make_shared<State>()) {}

    // The first outcome counts; false for any later one.
    bool Complete(T value = T{}) const {
        if (IsFinished()) return false;
        _state->value.emplace(std::move(value));
        WakeAll();
        return true;
    }
    // The pointer must not be null: IsFinished judges by it, and a woken coroutine would find
    // neither failure nor value.
    bool Fail(std::exception_ptr failure) const {
        if (IsFinished()) return false;
        _state->failure = std::move(failure);
        WakeAll();
        return true;
    }
    bool IsFinished() const { return _state->value || _state->failure; }

    auto operator co_await() const {
        struct Awaiter {
            std::shared_ptr<State> state;
            TaskDetail::Pause pause;
            // After WakeAll the list is empty and this finds nothing; it matters when the
            // coroutine is destroyed while still waiting.
            ~Awaiter() { std::erase(state->waiting, &pause); }
            bool await_ready() const { return state->value || state->failure; }
            void await_suspend(std::coroutine_handle<> waiting) {
                pause.SleepUntilWoken(waiting);
                state->waiting.push_back(&pause);
            }
            // Copies the value, since others may still have to read it.
            T await_resume() const {
                if (state->failure) std::rethrow_exception(state->failure);
                return *state->value;
            }
        };
        return Awaiter{_state, {}};
    }

private:
    struct State {
        std::optional<T> value;
        std::exception_ptr failure;
        std::vector<TaskDetail::Pause*> waiting;
    };
    void WakeAll() const {
        for (auto* pause : std::exchange(_state->waiting, {}))
            pause->Wake();
    }
    std::shared_ptr<State> _state;
};

// Waits inside a task.
namespace TaskDetail {
struct TimerAwaiter {
    std::function<Connection(Scheduler&, std::function<void()>)> start;
    Pause pause;
    Connection timer;
    bool await_ready() const { return false; }
    void await_suspend(std::coroutine_handle<> waiting) {
        pause.SleepUntilWoken(waiting);
        // Awaited at 10.0 game seconds, Wait(GameSeconds{0.5}) is due at 10.5. The first RunDue at
        // or after that fires the timer, Wake queues the coroutine, and the RunReady after the
        // timers resumes it in the same call.
        timer = start(Service<Scheduler>(), [this] { pause.Wake(); });
    }
    void await_resume() const {}
};
} // namespace TaskDetail

inline auto Wait(GameSeconds time) {
    return TaskDetail::TimerAwaiter{[time](Scheduler& s, auto wake) { return s.After(time, wake); }, {}, {}};
}
inline auto Wait(RealSeconds time) {
    return TaskDetail::TimerAwaiter{[time](Scheduler& s, auto wake) { return s.After(time, wake); }, {}, {}};
}
inline auto WaitFrames(int frames) {
    return TaskDetail::TimerAwaiter{
        [frames](Scheduler& s, auto wake) { return s.AfterFrames(frames, wake); }, {}, {}};
}
inline auto NextFrame() {
    return WaitFrames(1);
}
// Due in the current frame: awaited in frame 7 before RunDue has taken out the due frame timers,
// it goes on in frame 7, afterwards only at the next RunDue.
inline auto EndOfFrame() {
    return WaitFrames(0);
}

} // namespace Purrfold
