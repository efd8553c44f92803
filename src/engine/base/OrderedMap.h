// A map that remembers the order in which its keys came.
#pragma once

#include <stdexcept>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Purrfold {

// Entries lie in a vector in order of arrival, and _places maps each key to its index there. Every
// change must keep both in step. Pointers and references to values may dangle once a new key is
// added or one is removed.
template <class Key, class Value, class Hash = std::hash<Key>> class OrderedMap {
public:
    using Entry = std::pair<Key, Value>;

    // Adds, or replaces the value and keeps the key's place.
    Value& Set(const Key& key, Value value) {
        if (Value* found = Find(key)) return *found = std::move(value);
        // The size before the append is the index the new entry is about to get.
        _places.emplace(key, _entries.size());
        return _entries.emplace_back(key, std::move(value)).second;
    }
    // False, and nothing changes, when the key is there already.
    bool Add(const Key& key, Value value) {
        if (Contains(key)) return false;
        Set(key, std::move(value));
        return true;
    }
    // A missing key is added at the end with an empty value, even if the caller only reads. Find
    // and At leave the map as it is.
    Value& operator[](const Key& key) {
        Value* found = Find(key);
        return found ? *found : Set(key, Value{});
    }
    Value* Find(const Key& key) {
        const auto place = _places.find(key);
        return place == _places.end() ? nullptr : &_entries[place->second].second;
    }
    // The cast only shares the lookup: Find changes nothing, and the result is const again.
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    const Value& At(const Key& key) const {
        if (const Value* found = Find(key)) return *found;
        throw std::out_of_range("[OrderedMap] no such key");
    }
    bool Contains(const Key& key) const { return _places.contains(key); }
    bool Remove(const Key& key) {
        const auto place = _places.find(key);
        if (place == _places.end()) return false;
        const std::size_t index = place->second;
        _entries.erase(_entries.begin() + std::ptrdiff_t(index));
        // Erased by iterator, because key may refer into _entries, where the erase above has
        // already moved or destroyed it.
        _places.erase(place);
        // Later entries moved down by one. Removing B from A0, B1, C2, D3 leaves C at 1 and D at
        // 2, so the cost grows with the size of the map.
        for (auto& [_, other] : _places)
            if (other > index) --other;
        return true;
    }
    void Clear() {
        _entries.clear();
        _places.clear();
    }
    std::size_t Size() const { return _entries.size(); }
    bool IsEmpty() const { return _entries.empty(); }

    // In order; the keys are not to be changed.
    auto begin() { return _entries.begin(); }
    auto end() { return _entries.end(); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

private:
    std::vector<Entry> _entries;
    std::unordered_map<Key, std::size_t, Hash> _places;
};

} // namespace Purrfold
