// An observable list that refuses a second copy of a value. A comparer may say which values are alike.
#pragma once

#include "framework/observe/EntityList.h"

#include <sstream>

namespace Purrfold {

// Add, TryAdd and Set ask Contains before they change anything, so a value that is alike to a
// stored one is turned away. Add and Set log the refusal, while TryAdd only reports it by its
// result. The comparer decides what is alike for both searching and removing; without one, these
// calls fall back to the base list.
template <class T> class UniqueEntityList : public EntityList<T> {
public:
    using Comparer = std::function<bool(const T&, const T&)>;

    UniqueEntityList() = default;
    explicit UniqueEntityList(Comparer comparer)
        : _itemsComparer(std::move(comparer)) {}

    bool Contains(const T& value) const override {
        if (!_itemsComparer) return EntityList<T>::Contains(value);
        // The comparer gets the value in question first and the stored element second.
        return std::any_of(this->begin(), this->end(), [&](const T& e) { return _itemsComparer(value, e); });
    }
    void Add(T value) override {
        if (Contains(value))
            LogDuplicate(value);
        else
            EntityList<T>::Add(std::move(value));
    }
    bool TryAdd(T value) {
        if (Contains(value)) return false;
        EntityList<T>::Add(std::move(value));
        return true;
    }
    // False only when there was nothing to add.
    template <class Values> bool TryAddRange(const Values& values) {
        // Each value is checked against the list as it has grown so far, so repeats within the
        // range are dropped too: {1, 1, 2} added to an empty list leaves 1 and 2. The result is
        // true even if every value was refused.
        for (const T& value : values)
            TryAdd(value);
        return std::begin(values) != std::end(values);
    }
    void Set(std::size_t index, T value) override {
        if (Contains(value))
            LogDuplicate(value);
        else
            EntityList<T>::Set(index, std::move(value));
    }
    // With a comparer every alike element goes, each told as it was stored.
    void Remove(const T& value) override {
        if (_itemsComparer)
            TryRemove(value);
        else
            EntityList<T>::Remove(value);
    }
    bool TryRemove(const T& value) override {
        if (!_itemsComparer) return EntityList<T>::TryRemove(value);
        // Collected first, because the removals below change the list that is being searched.
        std::vector<T> alike;
        std::copy_if(this->begin(), this->end(), std::back_inserter(alike),
                     [&](const T& e) { return _itemsComparer(value, e); });
        for (const T& element : alike)
            EntityList<T>::Remove(element);
        return !alike.empty();
    }

private:
    static void LogDuplicate(const T& value) {
        std::ostringstream text;
        // A type that can't be written to a stream is left out of the message.
        if constexpr (requires { text << value; }) text << value;
        LogError("[UniqueEntityList] List already contains value " + text.str() + " ");
    }

    Comparer _itemsComparer;
};

} // namespace Purrfold
