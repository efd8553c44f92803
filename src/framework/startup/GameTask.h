// Start-up work: a task is started once and reports once that it is complete, or why it failed.
#pragma once

#include "framework/observe/Observable.h"

#include <string>

namespace Purrfold {

class IGameTask {
public:
    virtual ~IGameTask() = default;
    virtual void Start() = 0;
    virtual bool Completed() const = 0;
    // One `true`, then the end of the stream. Latecomers hear nothing, so read `Completed` first.
    virtual IObservable<bool>& CompletedChangesStream() = 0;
    // The reason, once, when the task can't be completed; it never completes then.
    virtual IObservable<std::string>& FailedStream() = 0;
};

// The completion that all kinds of tasks share.
class GameTask : public IGameTask {
public:
    bool Completed() const final { return _completed; }
    IObservable<bool>& CompletedChangesStream() final { return _completedChangesStream; }
    IObservable<std::string>& FailedStream() final { return _failedStream; }

protected:
    void Complete();
    void Fail(const std::string& reason);
    // Runs a step; an error in it becomes this task's failure.
    template <class Step> void Try(Step step) {
        try {
            step();
        } catch (const std::exception& error) {
            Fail(error.what());
        }
    }

private:
    bool _completed = false;
    ObservableImpl<bool> _completedChangesStream;
    ObservableImpl<std::string> _failedStream;
};

// Runs its tasks one after another, in the order of adding.
class GameTaskQueue final : public GameTask {
public:
    void Add(std::shared_ptr<IGameTask> task);
    void Start() override;

private:
    void StartNextTask();

    // Kept to the end: a task is still at work when it tells of its completion.
    std::vector<std::shared_ptr<IGameTask>> _queue;
    std::size_t _next = 0;
    bool _isRunning = false;
    Lifetime _currentHandlers;
};

// Starts its tasks together and completes with the last of them.
class GameTaskConcurent final : public GameTask {
public:
    void Add(std::shared_ptr<IGameTask> task);
    void Start() override;

private:
    std::vector<std::shared_ptr<IGameTask>> _tasks;
    std::size_t _pending = 0;
    bool _isStarted = false;
    Lifetime _handlers;
};

class IGameService;

// Initialises one service and completes when the service is ready.
class GameTaskInitService final : public GameTask {
public:
    explicit GameTaskInitService(IGameService& service)
        : _gameService(service) {}
    void Start() override;

private:
    IGameService& _gameService;
    bool _isStarted = false;
    Lifetime _handlers;
};

} // namespace Purrfold
