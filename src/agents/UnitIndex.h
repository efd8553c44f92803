// How many units there are of a name, a tag or a type.
#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace Purrfold {

// Files states under string keys to count them, and bundles three such indexes so that a unit is
// entered and taken out in one call. The states are known by address and not owned: each must be
// removed before it dies.
template <class State> class UnitIndex {
public:
    void Add(const std::string& key, const State& state) {
        auto& states = _states[key];
        // A state counts once under a key, even if its tags name the same one twice.
        if (std::ranges::find(states, &state) == states.end()) states.push_back(&state);
    }
    void Remove(const State& state) {
        for (auto entry = _states.begin(); entry != _states.end();) {
            std::erase(entry->second, &state);
            // A key without states is dropped; erase gives the next entry, so the loop must not
            // step on by itself.
            entry = entry->second.empty() ? _states.erase(entry) : std::next(entry);
        }
    }
    int GetCount(std::string_view key) const {
        // std::less<> lets a string_view be looked up without building a string.
        const auto found = _states.find(key);
        return found == _states.end() ? 0 : int(found->second.size());
    }

private:
    std::map<std::string, std::vector<const State*>, std::less<>> _states;
};

template <class State> struct UnitIndexes {
    UnitIndex<State> byName, byTag, byType;

    template <class Data> void Add(const Data& data, const State& state) {
        byName.Add(data.Name, state);
        byType.Add(data.GetTypeName(), state);
        for (const std::string& tag : data.Tags)
            byTag.Add(tag, state);
    }
    void Remove(const State& state) {
        // No keys are needed, as each index is searched through.
        for (auto* index : {&byName, &byTag, &byType})
            index->Remove(state);
    }
};

} // namespace Purrfold
