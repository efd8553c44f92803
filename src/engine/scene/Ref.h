// `Ref<T>`: a handle to something that may be destroyed at any time; it turns false at that moment.
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <stdexcept>
#include <type_traits>

namespace Purrfold {

// Base of what a Ref can point at.
class Mortal {
public:
    Mortal() = default;
    Mortal(const Mortal&) = delete;
    Mortal& operator=(const Mortal&) = delete;

    bool IsAlive() const { return _alive; }

protected:
    ~Mortal() { Die(); }
    void Die() {
        _alive = false;
        if (_pulse) *_pulse = false;
    }

private:
    template <class T> friend class Ref;
    const std::shared_ptr<bool>& Pulse() const {
        if (!_pulse) _pulse = std::make_shared<bool>(_alive);
        return _pulse;
    }
    mutable std::shared_ptr<bool> _pulse; // made with the first Ref
    bool _alive = true;
};

template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target)
        : _target(target) {
        if (target) _pulse = static_cast<const Mortal*>(target)->Pulse();
    }
    Ref(T& target)
        : Ref(&target) {}
    // Also from a component to an interface that it implements.
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : _target(other._target)
        , _pulse(other._pulse) {}

    T* Get() const { return _pulse && *_pulse ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (T* target = Get()) return *target;
        throw std::logic_error("[Ref] its target is gone");
    }
    // Two dead handles of different targets stay different.
    bool operator==(const Ref& other) const { return _target == other._target && _pulse == other._pulse; }
    bool operator==(const T* other) const { return Get() == other; }

private:
    template <class U> friend class Ref;
    T* _target = nullptr;
    std::shared_ptr<bool> _pulse;
};

} // namespace Purrfold
