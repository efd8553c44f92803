// A unit that lives by a behaviour graph: a cat or an automerger.
#pragma once

#include "agents/Unit.h"
#include "agents/behavior/Behavior.h"

namespace Purrfold {

class WorldAgents;

class Agent : public Unit {
public:
    Agent(WorldAgents& home, BoardPosition& saved, const BehaviorGraph& graph)
        : Unit(saved)
        , agents(home)
        , behavior(graph) {}

    WorldAgents& agents;
    Blackboard variables;
    TaskRun run; // of the task that goes on
    Behavior behavior;
    float hurriesFor = 0; // seconds in which all goes twice as fast

    virtual std::int64_t Id() const = 0;
    virtual float WalkingSpeed() const = 0;                // as its table has it
    virtual float AttackStopDistance() const { return 0; } // in units

    void Live(float seconds);

    // Speech bubbles.
    struct Speech {
        std::string key;
        int count = 0; // grows with each one
    };
    const Speech& Said() const { return _speech; }
    enum class Urgency { Ordinary, Forced };
    void Say(std::string key, Urgency urgency = Urgency::Ordinary);

private:
    Speech _speech;
    std::int64_t _lastMessageTimestamp = 0; // server seconds
};

} // namespace Purrfold
