// One thread that does slow work in the order in which it is asked for. What was asked for is finished before
// the worker goes.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace Purrfold {

class BackgroundWorker {
public:
    BackgroundWorker();
    ~BackgroundWorker();
    // The work must not throw, nor touch what belongs to the main thread: Scheduler::Post brings results
    // back.
    void Do(std::function<void()> work);
    void Finish(); // waits until all is done

private:
    void Run();

    std::mutex _lock;
    std::condition_variable _changed;
    std::deque<std::function<void()>> _queue;
    bool _isBusy = false, _isEnding = false;
    std::thread _thread;
};

} // namespace Purrfold
