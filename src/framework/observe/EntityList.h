// A list that tells of its own changes, after they happened. The saved states are built on it.
//
// Reading a save fills `Silent()`, which tells nobody.
#pragma once

#include "engine/base/Signal.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Purrfold {

template <class T> class EntityList {
public:
    virtual ~EntityList() = default;

    Signal<const EntityList&> ChangeEvent;
    Signal<const T&> AddEvent;
    Signal<const T&> RemoveEvent;
    Signal<const EntityList&> ClearEvent;
    Signal<const T&, const T&> UpdateEvent; // old, new

    virtual void Add(T value) {
        _items.push_back(value); // told by value: a listener may change the list
        ChangeEvent(*this);
        AddEvent(value);
    }
    template <class Values> void AddRange(const Values& values) {
        for (const T& value : values)
            Add(value);
    }
    // Tells of the removal even when the value was not there; TryRemove looks first.
    virtual void Remove(const T& value) {
        const T removed = value;
        const auto place = std::find(_items.begin(), _items.end(), removed);
        if (place != _items.end()) _items.erase(place);
        ChangeEvent(*this);
        RemoveEvent(removed);
        if (_items.empty()) ClearEvent(*this);
    }
    virtual bool TryRemove(const T& value) {
        if (!Contains(value)) return false;
        Remove(value);
        return true;
    }
    void Clear() {
        _items.clear();
        ChangeEvent(*this);
        ClearEvent(*this);
    }
    virtual void Set(std::size_t index, T value) {
        const T old = std::exchange(_items.at(index), value);
        ChangeEvent(*this);
        UpdateEvent(old, value);
    }

    const T& operator[](std::size_t index) const { return _items.at(index); }
    virtual bool Contains(const T& value) const {
        return std::find(_items.begin(), _items.end(), value) != _items.end();
    }
    template <class Test> const T* Find(Test test) const {
        const auto place = std::find_if(_items.begin(), _items.end(), test);
        return place == _items.end() ? nullptr : &*place;
    }
    std::size_t Count() const { return _items.size(); }
    bool IsEmpty() const { return _items.empty(); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

    // The plain list behind: changes made here tell nobody.
    std::vector<T>& Silent() { return _items; }
    const std::vector<T>& Items() const { return _items; }

protected:
    std::vector<T> _items;
};

} // namespace Purrfold
