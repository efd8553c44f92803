// One unit on its way through its graph.
#pragma once

#include "agents/behavior/BehaviorGraph.h"

#include <optional>

namespace Purrfold {

class Behavior {
public:
    explicit Behavior(const BehaviorGraph& graph)
        : _graph(graph) {}

    void Update(Agent& agent, float seconds);
    // Heard at the next update, never inside this call: a later event drowns an earlier one.
    void Send(std::string_view event, BlackboardValue value = {});
    // Ends what goes on; the next update begins at the start.
    void Reset(Agent& agent);

    const std::string& StateName() const { return _graph.At(_state < 0 ? _graph.Start() : _state).name; }
    // The event that it follows, until it is back at its start.
    const std::string& Following() const { return _waiting ? _waiting->event : _following; }

private:
    void Hear(Agent& agent);
    void Enter(int state);
    Outcome Begin(Agent& agent);
    void End(Agent& agent);

    const BehaviorGraph& _graph;
    int _state = -1;
    std::size_t _step = 0;
    bool _isRunning = false; // the step has begun
    struct Message {
        std::string event;
        BlackboardValue value;
    };
    std::optional<Message> _waiting;
    std::string _following;
};

} // namespace Purrfold
