// What a unit bears in mind, by name: a cell, an item, a house. Things that may vanish are kept by their
// identifiers.
#pragma once

#include "board/BoardItem.h"
#include "engine/base/Math.h"

#include <variant>
#include <vector>

namespace Purrfold {

using BlackboardValue =
    std::variant<std::monostate, float, CellCoords, Vec2, ItemId, std::int64_t, std::vector<ItemId>>;

class Blackboard {
public:
    // Slots are numbered by the graph, which knows the names.
    BlackboardValue& operator[](int slot) {
        if (std::size_t(slot) >= _values.size()) _values.resize(std::size_t(slot) + 1);
        return _values[std::size_t(slot)];
    }

private:
    std::vector<BlackboardValue> _values;
};

// A task's way to one of them.
template <class T> class Variable {
public:
    void Bind(int slot) { _slot = slot; }
    const T* Find(Blackboard& values) const { return std::get_if<T>(&values[_slot]); }
    T Get(Blackboard& values, T otherwise = {}) const {
        const T* found = Find(values);
        return found ? *found : otherwise;
    }
    void Set(Blackboard& values, T value) const { values[_slot] = std::move(value); }
    void Clear(Blackboard& values) const { values[_slot] = {}; }

private:
    int _slot = 0;
};

} // namespace Purrfold
