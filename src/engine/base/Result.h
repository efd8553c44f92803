// The outcome of what can fail in normal use: a value, or the reason in words.
#pragma once

#include <stdexcept>
#include <string>
#include <utility>
#include <variant>

namespace Purrfold {

struct Failure {
    std::string reason;
};

template <class T> class [[nodiscard]] Result {
public:
    Result(T value)
        : _state(std::in_place_index<0>, std::move(value)) {}
    Result(Failure failure)
        : _state(std::in_place_index<1>, std::move(failure)) {}

    explicit operator bool() const { return _state.index() == 0; }
    T& operator*() { return Value(); }
    const T& operator*() const { return const_cast<Result&>(*this).Value(); }
    T* operator->() { return &Value(); }
    const T* operator->() const { return &**this; }
    // Why it failed; empty when it did not.
    const std::string& Reason() const {
        static const std::string none;
        return *this ? none : std::get<1>(_state).reason;
    }

private:
    T& Value() {
        if (!*this) throw std::logic_error("[Result] read although it failed: " + Reason());
        return std::get<0>(_state);
    }
    std::variant<T, Failure> _state;
};

// For what gives nothing back but may fail.
struct Done {};

} // namespace Purrfold
