// Tells listeners that something happened.
#pragma once

#include "engine/base/Connection.h"
#include "engine/base/Log.h"

#include <functional>

namespace Purrfold {

// Calls a snapshot of its listeners in order and skips those removed meanwhile. A listener that throws is
// logged; the others still hear.
template <class... Args> class Signal {
public:
    using Callback = std::function<void(Args...)>;

    Signal() = default;
    Signal(const Signal&) = delete;
    Signal& operator=(const Signal&) = delete;

    Connection Connect(Callback callback) const {
        // Those that went are swept out before the list grows; a signal may never be raised.
        if (_listeners.size() == _listeners.capacity()) Sweep();
        auto listener = std::make_shared<Listener>(std::move(callback));
        _listeners.push_back(listener);
        return Connection(std::move(listener));
    }
    void operator()(Args... args) const {
        Sweep();
        if (_listeners.empty()) return;
        const auto snapshot = _listeners;
        for (const auto& listener : snapshot)
            if (listener->IsConnected()) Guard("Signal", [&] { listener->callback(args...); });
    }
    bool HasListeners() const {
        return std::any_of(_listeners.begin(), _listeners.end(),
                           [](const auto& l) { return l->IsConnected(); });
    }

private:
    void Sweep() const {
        std::erase_if(_listeners, [](const auto& l) { return !l->IsConnected(); });
    }
    struct Listener final : Link {
        explicit Listener(Callback c)
            : callback(std::move(c)) {}
        const Callback callback;
    };

    mutable std::vector<std::shared_ptr<Listener>> _listeners;
};

} // namespace Purrfold
