// The smallest step of a unit's behaviour: a question with a yes or no, or something that takes its time.
//
// Tasks belong to the graph and serve all units at once; what one run needs to remember stands in the unit's
// `TaskRun`.
#pragma once

#include "agents/behavior/Blackboard.h"

#include <nlohmann/json_fwd.hpp>

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>

namespace Purrfold {

class Agent;

enum class Outcome { Running, Success, Failure };
constexpr Outcome Answer(bool isSo) {
    return isSo ? Outcome::Success : Outcome::Failure;
}

struct TaskRun {
    float elapsed = 0, duration = 0, speed = 0, stopDistance = 0;
    Vec2 target;
    CellCoords cell;
    ItemId item = ItemId::None;
};

// The settings that a graph gives a task, each read by name.
class TaskSettings {
public:
    using SlotOf = std::function<int(const std::string& variable)>;
    TaskSettings(const nlohmann::json& json, SlotOf slotOf)
        : _json(json)
        , _slotOf(std::move(slotOf)) {}

    void operator()(const char* name, float& value);
    void operator()(const char* name, int& value);
    void operator()(const char* name, bool& value);
    void operator()(const char* name, std::string& value);
    void operator()(const char* name, std::map<std::string, std::vector<std::string>>& lists);
    // A blackboard variable; the one of the setting's own name unless the graph names another.
    template <class T> void operator()(const char* name, Variable<T>& variable) {
        std::string other = name;
        (*this)(name, other);
        variable.Bind(_slotOf(other));
    }
    void CheckAllRead() const; // throws for a setting that the task does not have

private:
    const nlohmann::json* Read(const char* name);

    const nlohmann::json& _json;
    SlotOf _slotOf;
    std::set<std::string> _read;
};

class BehaviorTask {
public:
    virtual ~BehaviorTask() = default;
    virtual void Read(TaskSettings&) {}
    virtual Outcome Start(Agent& agent) const = 0;
    virtual Outcome Update(Agent&, float /*seconds*/) const { return Outcome::Success; }
    virtual void Stop(Agent&) const {} // after its end, and when it is interrupted
};

// For tasks of one kind of unit.
template <class Unit> class TaskOf : public BehaviorTask {
public:
    Outcome Start(Agent& agent) const final { return Begin(static_cast<Unit&>(agent)); }
    Outcome Update(Agent& agent, float seconds) const final {
        return Continue(static_cast<Unit&>(agent), seconds);
    }
    void Stop(Agent& agent) const final { End(static_cast<Unit&>(agent)); }

protected:
    virtual Outcome Begin(Unit& unit) const = 0;
    virtual Outcome Continue(Unit&, float /*seconds*/) const { return Outcome::Success; }
    virtual void End(Unit&) const {}
};

// One line of the table of all tasks that a graph can name.
struct TaskKind {
    std::string_view name;
    std::unique_ptr<BehaviorTask> (*make)();
};
template <class Task> std::unique_ptr<BehaviorTask> MakeTask() {
    return std::make_unique<Task>();
}

} // namespace Purrfold
