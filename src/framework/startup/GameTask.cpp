/*
 * Completes and fails start-up tasks, whether single, queued or grouped. Queue and group subscribe
 * to a task before they start it, and a child's failure becomes their own. Child starts and the
 * service's initialisation run inside Try, so an exception there is reported as a failure too.
 */
#include "framework/startup/GameTask.h"

#include "engine/base/Log.h"
#include "framework/startup/GameService.h"

namespace Purrfold {

void GameTask::Complete() {
    // The flag is set before anyone is told, so a listener that asks Completed already gets true.
    if (std::exchange(_completed, true)) return;
    _completedChangesStream.OnNext(true);
    _completedChangesStream.OnCompleted();
}

void GameTask::Fail(const std::string& reason) {
    if (_completed) return LogError("[GameTask] failed after its completion: " + reason);
    _failedStream.OnNext(reason);
    _failedStream.OnCompleted();
}

void GameTaskQueue::Add(std::shared_ptr<IGameTask> task) {
    _queue.push_back(std::move(task));
}

void GameTaskQueue::Start() {
    // A failure leaves _isRunning set, so calling this again after one does nothing.
    if (!_isRunning && !Completed()) StartNextTask();
}

void GameTaskQueue::StartNextTask() {
    _currentHandlers.Clear();
    _isRunning = true;
    while (_next < _queue.size()) {
        // The index moves on before the task starts: if the task completes inside Start, this
        // method is entered again and must find the following one.
        const auto task = _queue[_next++];
        if (task->Completed()) {
            LogWarning("Task in Queue already completed.");
            continue;
        }
        // Listening comes first: the task may complete inside its own start.
        _currentHandlers += task->CompletedChangesStream().Subscribe([this](bool completed) {
            if (completed) StartNextTask();
        });
        _currentHandlers +=
            task->FailedStream().Subscribe([this](const std::string& reason) { Fail(reason); });
        Try([&] { task->Start(); });
        return;
    }
    _isRunning = false;
    Complete();
}

void GameTaskConcurent::Add(std::shared_ptr<IGameTask> task) {
    // A task added later would be neither listened to nor started.
    if (_isStarted) throw std::logic_error("Concurent already executed.");
    _tasks.push_back(std::move(task));
}

void GameTaskConcurent::Start() {
    if (std::exchange(_isStarted, true)) return;
    // Finished tasks won't report again; counted in _pending, they would keep the group from ever
    // completing.
    const auto already = std::erase_if(_tasks, [](const auto& task) { return task->Completed(); });
    for (std::size_t i = 0; i < already; ++i)
        LogWarning("Task in Concurent already completed.");
    _pending = _tasks.size();
    // All are listened to before the first one starts: one that completes at once must not complete the
    // group.
    for (const auto& task : _tasks) {
        _handlers += task->CompletedChangesStream().Subscribe([this](bool completed) {
            // With three tasks the count goes 3, 2, 1, 0, and the last step completes the group. A
            // failed task never lowers it.
            if (completed && --_pending == 0) Complete();
        });
        _handlers += task->FailedStream().Subscribe([this](const std::string& reason) { Fail(reason); });
    }
    const auto tasks = _tasks; // kept: the group owns what it runs
    for (const auto& task : tasks)
        Try([&] { task->Start(); });
    // Without tasks there is no handler that could complete the group.
    if (tasks.empty()) Complete();
}

void GameTaskInitService::Start() {
    if (std::exchange(_isStarted, true)) return;
    // A service that is ready already won't send its signal again, so the task completes here
    // without initialising it.
    if (_gameService.IsReady()) {
        LogError("The Service is ready when the Task starts.");
        Complete();
        return;
    }
    _handlers += _gameService.IsReadyChangesStream().Subscribe([this](bool ready) {
        if (ready) Complete();
    });
    _handlers += _gameService.FailedStream().Subscribe([this](const std::string& reason) { Fail(reason); });
    Try([this] { _gameService.Initialize(); });
}

} // namespace Purrfold
