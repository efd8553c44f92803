/*
 * Turns a behaviour file into states, events and numbered blackboard slots, and refuses it as a
 * whole when a state, task or setting is unknown. The constructor goes from state names to steps
 * and links, then to the start and the events. Each task reads its own settings through
 * TaskSettings, which notes the names asked for. Errors gather their place on the way up: ReadStep
 * adds the task, the constructor the file and state.
 */
#include "agents/behavior/BehaviorGraph.h"

#include "engine/base/GameContext.h"
#include "engine/files/Resources.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Purrfold {

using nlohmann::json;

// Notes the name even when the graph does not give it. Null then leaves the task's own default
// untouched.
const json* TaskSettings::Read(const char* name) {
    _read.insert(name);
    const auto found = _json.find(name);
    return found == _json.end() ? nullptr : &*found;
}
void TaskSettings::operator()(const char* name, float& value) {
    if (const json* given = Read(name)) value = given->get<float>();
}
void TaskSettings::operator()(const char* name, int& value) {
    if (const json* given = Read(name)) value = given->get<int>();
}
void TaskSettings::operator()(const char* name, bool& value) {
    if (const json* given = Read(name)) value = given->get<bool>();
}
void TaskSettings::operator()(const char* name, std::string& value) {
    if (const json* given = Read(name)) value = given->get<std::string>();
}
void TaskSettings::operator()(const char* name, std::map<std::string, std::vector<std::string>>& lists) {
    if (const json* given = Read(name)) lists = given->get<std::map<std::string, std::vector<std::string>>>();
}
// Makes sense only after the task has read everything: a misspelled setting shows up as one that
// nobody asked for.
void TaskSettings::CheckAllRead() const {
    for (const auto& [name, value] : _json.items())
        if (!_read.contains(name)) throw std::invalid_argument("has no setting \"" + name + "\"");
}

BehaviorGraph::BehaviorGraph(const std::string& name, std::span<const TaskKind> tasks) {
    const std::string file = "Behaviors/" + name + ".json";
    const auto text = Service<Resources>().LoadText("Behaviors/" + name, "json");
    if (!text) throw std::runtime_error(text.Reason());
    std::string place = file;
    try {
        // The last two arguments let the parser throw on bad text and skip comments.
        const json graph = json::parse(*text, nullptr, true, true);
        const json& states = graph.at("states");
        // All names come before any link, so that "then" and "else" may lead to a state that is
        // read later. From here on _states no longer grows, which keeps the references in the next
        // loop valid.
        for (const auto& [stateName, state] : states.items())
            _states.emplace_back().name = stateName;
        for (State& state : _states) {
            place = file + ": " + state.name;
            const json& given = states.at(state.name);
            for (const json& step : given.at("do"))
                state.steps.push_back(ReadStep(step, tasks));
            state.onSuccess = FindState(given.at("then").get<std::string>());
            // Without "else", a failure goes the same way as success.
            state.onFailure =
                given.contains("else") ? FindState(given["else"].get<std::string>()) : state.onSuccess;
        }
        place = file;
        _start = FindState(graph.at("start").get<std::string>());
        for (const auto& [eventName, given] : graph.at("events").items()) {
            // Starts from the defaults: an event without "go" keeps state -1, and Behavior then
            // only hurries the unit.
            Event& event = _events[eventName];
            if (given.contains("go")) event.state = FindState(given["go"].get<std::string>());
            if (given.contains("value")) event.variable = SlotOf(given["value"].get<std::string>());
            event.hurrySeconds = given.value("hurry", 0.f);
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(place + ": " + error.what());
    }
}

// "NAME", "not NAME", or {"NAME": {settings}}.
BehaviorGraph::Step BehaviorGraph::ReadStep(const json& given, std::span<const TaskKind> tasks) {
    constexpr std::string_view negation = "not ";
    std::string name = given.is_string() ? given.get<std::string>() : given.begin().key();
    const json settings = given.is_string() ? json::object() : given.begin().value();
    Step step;
    // Works for both forms: {"not HasLowStamina": {}} gives the name "HasLowStamina" and a negated
    // step.
    step.isNegated = name.starts_with(negation);
    if (step.isNegated) name.erase(0, negation.size());
    const auto kind = std::ranges::find(tasks, std::string_view(name), &TaskKind::name);
    if (kind == tasks.end()) throw std::invalid_argument("there is no task \"" + name + "\"");
    step.task = kind->make();
    try {
        TaskSettings reader(settings, [this](const std::string& variable) { return SlotOf(variable); });
        step.task->Read(reader);
        reader.CheckAllRead();
    } catch (const std::exception& error) {
        throw std::invalid_argument(name + " " + error.what());
    }
    return step;
}

int BehaviorGraph::SlotOf(const std::string& variable) {
    // The size is taken before the insertion, so numbers run from 0 without gaps. With two
    // variables known, a third gets 2, while a known name gets its old number again; that is how
    // tasks share a value.
    return _slots.try_emplace(variable, int(_slots.size())).first->second;
}

int BehaviorGraph::FindState(const std::string& name) const {
    const auto found = std::ranges::find(_states, name, &State::name);
    if (found == _states.end()) throw std::invalid_argument("there is no state \"" + name + "\"");
    return int(found - _states.begin());
}

const BehaviorGraph::Event* BehaviorGraph::FindEvent(std::string_view name) const {
    const auto found = _events.find(name);
    return found == _events.end() ? nullptr : &found->second;
}

} // namespace Purrfold
