// How a kind of unit lives, read from `content/Behaviors/NAME.json`.
//
// A graph is a flat list of states. Each does its tasks one after another; when all succeed it goes on with
// the state behind "then", and at the first failure with the one behind "else". Events lead out of any state.
#pragma once

#include "agents/behavior/BehaviorTask.h"

#include <map>
#include <span>
#include <vector>

namespace Purrfold {

class BehaviorGraph {
public:
    struct Step {
        std::unique_ptr<BehaviorTask> task;
        bool isNegated = false; // "not NAME"
    };
    struct State {
        std::string name;
        std::vector<Step> steps;
        int onSuccess = 0, onFailure = 0;
    };
    struct Event {
        int state = -1;    // where it leads; below 0: it only hurries
        int variable = -1; // takes the event's value
        float hurrySeconds = 0;
    };

    // Throws with file, state and task when something does not fit.
    BehaviorGraph(const std::string& name, std::span<const TaskKind> tasks);

    const State& At(int state) const { return _states[std::size_t(state)]; }
    int Start() const { return _start; }
    const Event* FindEvent(std::string_view name) const;
    int SlotOf(const std::string& variable);

private:
    Step ReadStep(const nlohmann::json& json, std::span<const TaskKind> tasks);
    int FindState(const std::string& name) const;

    std::vector<State> _states;
    std::map<std::string, Event, std::less<>> _events;
    std::map<std::string, int, std::less<>> _slots;
    int _start = 0;
};

} // namespace Purrfold
