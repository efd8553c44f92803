/*
 * Shows a number read from a saved state through a callback. Notifications merely mark it stale;
 * OnUpdate then reads once and shows the difference, or leaves a gain to the TokenFlight if
 * ExpectTokens was called and rich effects are on.
 */
#include "ui/hud/StateCounter.h"

#include "board/view/BoardEffects.h"
#include "ui/hud/Counter.h"
#include "ui/hud/TokenFlight.h"

namespace Purrfold {

TokenFlight& StateCounter::ExpectTokens() {
    _tokens = &Owner().Add<TokenFlight>();
    Life() += _tokens->missed.Connect([this](int by) { Show(by); });
    Life() += _tokens->landed.Connect([this] {
        Show(0);
        _counter->Bounce();
    });
    return *_tokens;
}

void StateCounter::OnStarted() {
    _counter = &Need<Counter>();
    _counter->Show(_last = _read());
    Subscribe(_state, *this, _property, [this](ISubscription&) { _isStale = true; });
}

void StateCounter::LookAgainWith(PropertyName property) {
    Subscribe(_state, *this, property, [this](ISubscription&) { _isStale = true; });
}

// What changes several times within one act is told once.
void StateCounter::OnUpdate() {
    if (!std::exchange(_isStale, false)) return;
    // If _last was 5 and 8 is read, `by` becomes 3 and _last is already 8 when Show runs.
    const int now = _read(), by = now - std::exchange(_last, now);
    constexpr GameSeconds patience{1.5};
    if (_tokens && by > 0 && HasRichEffects())
        _tokens->Await(by, patience);
    else if (by != 0)
        Show(by);
}

void StateCounter::Show(int by) {
    // With _last at 8 and 3 on the way, 5 is shown until tokens land or are missed.
    const int shown = _last - (_tokens ? _tokens->OnTheWay() : 0);
    if (by != 0)
        _counter->ChangeTo(shown, by);
    else
        _counter->Show(shown);
}

} // namespace Purrfold
