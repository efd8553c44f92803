// A value that tells of its changes. Whoever subscribes hears the current value at once.
#pragma once

#include "engine/base/Signal.h"

namespace Purrfold {

template <class T> class Property {
public:
    Property() = default;
    explicit Property(T value)
        : _value(std::move(value)) {}

    const T& Value() const { return _value; }
    void Set(T value) {
        if (!(value == _value)) SetAndTell(std::move(value));
    }
    void SetAndTell(T value) {
        _value = std::move(value);
        _changed(_value);
    }
    Connection Subscribe(std::function<void(const T&)> callback) const {
        callback(_value);
        return _changed.Connect(std::move(callback));
    }

private:
    T _value{};
    Signal<const T&> _changed;
};

} // namespace Purrfold
