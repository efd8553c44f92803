#include "engine/time/Task.h"

namespace Purrfold {

namespace {

// Holds a task that nobody awaits.
struct Running final : Link, std::enable_shared_from_this<Running> {
    Running(Scheduler& s, Task<void> t)
        : scheduler(s)
        , task(std::move(t)) {}
    Scheduler& scheduler;
    std::optional<Task<void>> task;

    void Finish() {
        if (task->HasFailed()) Guard("Task", [this] { task->Result(); });
        Cut();
    }

protected:
    // The coroutine may be running this very code: it is freed when it has paused.
    void OnCut() override {
        scheduler.WhenNoneRuns([kept = shared_from_this()] {
            kept->task.reset();
            kept->scheduler.LetGo(kept);
        });
    }
};

} // namespace

Connection Spawn(Task<void> task) {
    const auto running = std::make_shared<Running>(Service<Scheduler>(), std::move(task));
    if (running->task->IsFinished()) {
        running->Finish();
        return Connection(running);
    }
    running->scheduler.Keep(running);
    running->task->_handle.promise().onFinished = [raw = running.get()] { raw->Finish(); };
    return Connection(running);
}

} // namespace Purrfold
