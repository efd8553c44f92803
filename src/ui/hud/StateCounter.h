// Follows a named property of a saved state.
#pragma once

#include "framework/observe/Subscriptions.h"

namespace Purrfold {

class Counter;
class TokenFlight;

class StateCounter final : public Component {
public:
    StateCounter(const ISubscription& state, PropertyName property, std::function<int()> read)
        : _state(state)
        , _property(property)
        , _read(std::move(read)) {}
    // What is gained comes flying: whoever knows from where launches it.
    TokenFlight& ExpectTokens();

    // The value depends on another property, too.
    void LookAgainWith(PropertyName property);

    void OnStarted() override;
    void OnUpdate() override;

private:
    void Show(int by);

    const ISubscription& _state;
    PropertyName _property;
    std::function<int()> _read;
    Counter* _counter = nullptr;
    TokenFlight* _tokens = nullptr;
    int _last = 0;
    bool _isStale = false;
};

} // namespace Purrfold
