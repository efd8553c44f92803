// A value made on first use. A failure is remembered and told again; asking for the value while it is being
// made is an error, not an endless loop.
#pragma once

#include <exception>
#include <functional>
#include <optional>
#include <stdexcept>

namespace Purrfold {

template <class T> class Lazy {
public:
    explicit Lazy(std::function<T()> make)
        : _make(std::move(make)) {}

    const T& Get() {
        if (_value) return *_value;
        if (_failure) std::rethrow_exception(_failure);
        if (_making) throw std::logic_error("[Lazy] needed while it is being made");
        _making = true;
        try {
            _value.emplace(_make());
        } catch (...) {
            _failure = std::current_exception();
        }
        _making = false;
        if (_failure) std::rethrow_exception(_failure);
        return *_value;
    }
    bool IsMade() const { return _value.has_value(); }
    // The next asking tries once more.
    void ForgetFailure() { _failure = nullptr; }
    void Reset() {
        _value.reset();
        _failure = nullptr;
    }

private:
    std::function<T()> _make;
    std::optional<T> _value;
    std::exception_ptr _failure;
    bool _making = false;
};

} // namespace Purrfold
