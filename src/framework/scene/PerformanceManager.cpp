/*
 * Counts frames over each second of real time, publishes the count and rates it against the
 * threshold. A changed rating is published at once, but reaches the state that others follow only
 * after a delay, and only if no explicit choice is in force by then.
 */
#include "framework/scene/PerformanceManager.h"

#include "engine/scene/Stage.h"

#include <cmath>

namespace Purrfold {

PerformanceManager::PerformanceManager() {
    _everyFrame = Service<Stage>().everyFrame.Connect([this] { Measure(); });
}

void PerformanceManager::Measure() {
    ++_frames;
    const double now = Service<Clocks>().Real().value;
    if (_timestamp > now) return;
    // The next whole second: measured at 12.4, this becomes 13, and frames are counted until the
    // first one at 13 or later.
    _timestamp = std::floor(now) + 1;
    _fps.Set(_frames);
    _frames = 0;
    const Performance measured =
        _fps.Value() < _performanceThresholdValue ? Performance::Lo : Performance::High;
    if (measured == _performance.Value()) return;
    _performance.Set(measured);
    AdoptWhenItHolds(measured);
}

// A short dip is no reason to strip the scene: only what holds for a while counts.
void PerformanceManager::AdoptWhenItHolds(Performance measured) {
    _holding = Service<Scheduler>().After(_autoPerformanceDelay, [this, measured] {
        // Asked when the delay ends, so a choice made during the wait still wins.
        if (!_showExplicitPerformanceState) _state.Set(measured);
    });
}

void PerformanceManager::SetExplicitPerformanceState(Performance state) {
    _showExplicitPerformanceState = true;
    _state.Set(state);
}

void PerformanceManager::SetAutoPerformanceState() {
    _showExplicitPerformanceState = false;
    // The explicit state stays until the delay has passed.
    AdoptWhenItHolds(_performance.Value());
}

} // namespace Purrfold
