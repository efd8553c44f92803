/*
 * Runs one timed job beside walking and deciding. Each step moves first, then advances the job,
 * then lets the state machine decide, so a job started by a decision first advances in the next
 * step.
 */
#include "agents/CatlikeFiniteMachine.h"

#include "framework/scene/AnimConstants.h"

namespace Purrfold {

void CatlikeFiniteMachine::Act(float seconds) {
    isWalking = false;
    Move(seconds);
    if (_work) Work(seconds);
    Update(seconds);
}

void CatlikeFiniteMachine::StartWork(float seconds, Then done, Bar bar) {
    _work = {seconds, 0, std::move(done), bar};
}

void CatlikeFiniteMachine::Work(float seconds) {
    _work->elapsed += seconds;
    // A job without duration is finished at its first step.
    const float part = _work->seconds > 0 ? _work->elapsed / _work->seconds : 1;
    progress = _work->bar == Bar::Shown ? std::min(1.f, part) : -1;
    if (part < 1) return;
    // Taken out before the job is cleared, so that a job started by the callback survives.
    const Then done = std::move(_work->done);
    StopWork();
    SetTarget(nullptr);
    done(); // it may begin anew
}

void CatlikeFiniteMachine::StopWork() {
    _work.reset();
    progress = -1;
}

void CatlikeFiniteMachine::StopProgressTask() {
    StopWork();
    SetTarget(nullptr);
    Play(AnimConstants::CAT_STAY);
    CompleteAction();
}

} // namespace Purrfold
