// The thread that carries requests over the network. Inner part of HttpClient.
#pragma once

#include "engine/net/HttpClient.h"

#include <atomic>
#include <mutex>
#include <thread>

namespace Purrfold {

class HttpClient::Worker {
public:
    explicit Worker(Scheduler& scheduler);
    ~Worker();
    void Start(HttpRequest request, HttpCall call);

private:
    struct Transfer;
    void Run();
    void TakeFresh();
    void DropAborted();
    void Finish(void* handle, int result);

    Scheduler& _scheduler;
    void* _multi;                                    // the library's handle
    std::vector<std::unique_ptr<Transfer>> _running; // the thread's own

    std::mutex _lock;
    std::vector<std::unique_ptr<Transfer>> _fresh;
    std::atomic<bool> _ending = false;
    std::thread _thread;
};

} // namespace Purrfold
