// Process-wide signals, told apart by their payload's type.
#pragma once

#include "engine/base/Signal.h"
#include "engine/base/TypeName.h"

#include <typeindex>
#include <unordered_map>

namespace Purrfold {

// Owns one signal for each declared payload type. Fire and Subscribe throw when the type is
// unknown, so declaring has to come first.
class SignalBus {
public:
    // Declaring a type again keeps the signal that is there, together with its listeners.
    template <class Payload> void Declare() {
        _signals.try_emplace(typeid(Payload), std::make_unique<Of<Payload>>());
    }

    // A payload nobody declared is a mistake of the program.
    template <class Payload> void Fire(const Payload& payload) { Need<Payload>()(payload); }
    // For payloads that may be undeclared: those are dropped silently.
    template <class Payload> void TryFire(const Payload& payload) {
        if (auto* signal = Find<Payload>()) (*signal)(payload);
    }
    template <class Payload> Connection Subscribe(std::function<void(const Payload&)> callback) {
        return Need<Payload>().Connect(std::move(callback));
    }

private:
    // A common base with a virtual destructor lets one map own signals of different types.
    struct Any {
        virtual ~Any() = default;
    };
    template <class Payload> struct Of final : Any { Signal<const Payload&> signal; };
    template <class Payload> Signal<const Payload&>* Find() {
        const auto found = _signals.find(typeid(Payload));
        // The cast holds because Declare stores an Of<Payload> under that same payload's type and
        // nothing else fills the map.
        return found == _signals.end() ? nullptr : &static_cast<Of<Payload>&>(*found->second).signal;
    }
    template <class Payload> Signal<const Payload&>& Need() {
        if (auto* signal = Find<Payload>()) return *signal;
        throw std::logic_error("[SignalBus] " + ShortTypeName(typeid(Payload)) + " was not declared");
    }

    std::unordered_map<std::type_index, std::unique_ptr<Any>> _signals;
};

} // namespace Purrfold
