// A unit that decides by itself, walks to a cell and works there for a while: enemies live this way.
#pragma once

#include "agents/MovingFiniteMachine.h"

namespace Purrfold {

class CatlikeFiniteMachine : public MovingFiniteMachine {
public:
    using MovingFiniteMachine::MovingFiniteMachine;

    virtual float HarvestMultiplier() const { return 1; }

    enum class Bar { Shown, Hidden };
    void StartWork(float seconds, Then done, Bar bar = Bar::Shown);
    void StopWork(); // it stays undone
    bool IsWorking() const { return _work.has_value(); }
    void StopProgressTask(); // the same, and it decides anew

protected:
    void Act(float seconds); // walks, works or decides

private:
    void Work(float seconds);

    struct Job {
        float seconds, elapsed;
        Then done;
        Bar bar;
    };
    std::optional<Job> _work;
};

} // namespace Purrfold
