#include "ui/hud/StateCounter.h"

#include "ui/hud/Counter.h"

namespace Purrfold {

void StateCounter::OnStarted() {
    _counter = &Need<Counter>();
    _counter->Show(_last = _read());
    Subscribe(_state, *this, _property, [this](ISubscription&) {
        const int now = _read();
        if (now == _last) return;
        _counter->ChangeTo(now, now - std::exchange(_last, now));
    });
}

} // namespace Purrfold
