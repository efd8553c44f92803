/*
 * Runs queued work in order, one piece at a time, on a thread of its own. _lock guards the queue
 * and both flags; Run and Finish wait on the same _changed, hence notify_all.
 */
#include "engine/time/BackgroundWorker.h"

namespace Purrfold {

BackgroundWorker::BackgroundWorker()
    : _thread([this] { Run(); }) {}

BackgroundWorker::~BackgroundWorker() {
    {
        const std::lock_guard hold(_lock);
        _isEnding = true;
    }
    _changed.notify_all();
    _thread.join();
}

void BackgroundWorker::Do(std::function<void()> work) {
    {
        const std::lock_guard hold(_lock);
        _queue.push_back(std::move(work));
    }
    _changed.notify_all();
}

void BackgroundWorker::Finish() {
    std::unique_lock hold(_lock);
    _changed.wait(hold, [this] { return _queue.empty() && !_isBusy; });
}

void BackgroundWorker::Run() {
    std::unique_lock hold(_lock);
    for (;;) {
        _changed.wait(hold, [this] { return _isEnding || !_queue.empty(); });
        // Reached with an empty queue only when ending, so work queued earlier still runs before
        // the destructor returns.
        if (_queue.empty()) return;
        const auto work = std::move(_queue.front());
        _queue.pop_front();
        _isBusy = true;
        // Unlocked while working, so others, and the work itself, can call Do.
        hold.unlock();
        work();
        hold.lock();
        _isBusy = false;
        _changed.notify_all();
    }
}

} // namespace Purrfold
