/*
 * Walks one unit through the states and steps of its graph. Send only leaves a message; Update
 * takes it up first, then lets the running step continue and goes on through steps that finish at
 * once. _state and _step say where the unit stands, and End must run before either changes,
 * because it finds the task to stop by them.
 */
#include "agents/behavior/Behavior.h"

#include "agents/Agent.h"

namespace Purrfold {

void Behavior::Send(std::string_view event, BlackboardValue value) {
    const BehaviorGraph::Event* known = _graph.FindEvent(event);
    if (!known) return;
    if (known->state < 0 && _waiting) return; // no hurry before it has begun
    _waiting = {std::string(event), std::move(value)};
}

void Behavior::Reset(Agent& agent) {
    End(agent);
    _waiting.reset();
    _state = -1;
}

void Behavior::Enter(int state) {
    _state = state;
    _step = 0;
    if (state == _graph.Start()) _following.clear();
}

void Behavior::Hear(Agent& agent) {
    // Taken out before End, so that an event sent while the old step stops waits for the next
    // update instead of being lost.
    const Message message = *std::exchange(_waiting, std::nullopt);
    const BehaviorGraph::Event& event = *_graph.FindEvent(message.event);
    if (event.hurrySeconds > 0) agent.hurriesFor = event.hurrySeconds;
    if (event.state < 0) return;
    End(agent);
    if (event.variable >= 0) agent.variables[event.variable] = message.value;
    Enter(event.state);
    // Set after Enter, which clears it when the event leads to the start.
    _following = message.event;
}

Outcome Behavior::Begin(Agent& agent) {
    const BehaviorGraph::Step& step = _graph.At(_state).steps[_step];
    agent.run = {};
    _isRunning = true;
    const Outcome outcome = step.task->Start(agent);
    // A step that goes on has no answer to turn yet. With stamina left, "not HasLowStamina" turns
    // Failure into Success.
    if (!step.isNegated || outcome == Outcome::Running) return outcome;
    return Answer(outcome == Outcome::Failure);
}

void Behavior::End(Agent& agent) {
    if (std::exchange(_isRunning, false)) _graph.At(_state).steps[_step].task->Stop(agent);
}

void Behavior::Update(Agent& agent, float seconds) {
    if (_waiting) Hear(agent);
    if (_state < 0) Enter(_graph.Start());
    // A graph that runs in a circle goes on in the next frame.
    constexpr int stepsInOneFrame = 60;
    Outcome outcome = Outcome::Running;
    if (_isRunning) {
        agent.run.elapsed += seconds;
        outcome = _graph.At(_state).steps[_step].task->Update(agent, seconds);
    }
    for (int steps = 0; steps < stepsInOneFrame; ++steps) {
        const BehaviorGraph::State& state = _graph.At(_state);
        if (_isRunning) {
            if (outcome == Outcome::Running) return;
            End(agent);
            if (outcome == Outcome::Failure)
                Enter(state.onFailure);
            else
                ++_step;
        }
        // Checked after End and before Begin: the finished step is stopped, and the next one waits
        // until the unit is no longer hidden.
        if (agent.isHidden) return; // it has gone into a house
        if (_step >= _graph.At(_state).steps.size())
            Enter(_graph.At(_state).onSuccess);
        else
            outcome = Begin(agent);
    }
}

} // namespace Purrfold
