// A map that tells of its own changes, after they happened, and keeps the order in which its keys came.
#pragma once

#include "engine/base/OrderedMap.h"
#include "engine/base/Signal.h"

namespace Purrfold {

template <class Key, class Value> class EntityDictionary {
public:
    virtual ~EntityDictionary() = default;

    Signal<const EntityDictionary&> ChangeEvent;
    Signal<const Key&, const Value&> AddEvent;
    Signal<const Key&, const Value&> RemoveEvent;
    Signal<const EntityDictionary&> ClearEvent;
    Signal<const Key&, const Value&, const Value&> UpdateEvent; // key, old, new

    void Add(const Key& key, Value value) {
        if (Contains(key)) throw std::invalid_argument("[EntityDictionary] the key is there already");
        Set(key, std::move(value));
    }
    // An absent key changes nothing and tells nobody.
    bool Remove(const Key& key) {
        const Value* found = _items.Find(key);
        if (!found) return false;
        const Key removedKey = key;
        const Value removed = *found;
        _items.Remove(removedKey);
        ChangeEvent(*this);
        RemoveEvent(removedKey, removed);
        if (_items.IsEmpty()) ClearEvent(*this);
        return true;
    }
    void Clear() {
        _items.Clear();
        ChangeEvent(*this);
        ClearEvent(*this);
    }
    // Adds, or replaces.
    void Set(const Key& key, Value value) {
        if (Value* found = _items.Find(key)) {
            const Value old = std::exchange(*found, value);
            ChangeEvent(*this);
            UpdateEvent(key, old, value);
        } else {
            _items.Set(key, value);
            ChangeEvent(*this);
            AddEvent(key, value);
        }
    }

    const Value* Find(const Key& key) const { return _items.Find(key); }
    const Value& At(const Key& key) const { return _items.At(key); }
    bool Contains(const Key& key) const { return _items.Contains(key); }
    std::size_t Count() const { return _items.Size(); }
    bool IsEmpty() const { return _items.IsEmpty(); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

    // The plain map behind: changes made here tell nobody.
    OrderedMap<Key, Value>& Silent() { return _items; }

private:
    OrderedMap<Key, Value> _items;
};

} // namespace Purrfold
