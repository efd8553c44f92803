// Follows a named property of a saved state.
#pragma once

#include "framework/observe/Subscriptions.h"

namespace Purrfold {

class Counter;

class StateCounter final : public Component {
public:
    StateCounter(const ISubscription& state, PropertyName property, std::function<int()> read)
        : _state(state)
        , _property(property)
        , _read(std::move(read)) {}

    void OnStarted() override;

private:
    const ISubscription& _state;
    PropertyName _property;
    std::function<int()> _read;
    Counter* _counter = nullptr;
    int _last = 0;
};

} // namespace Purrfold
