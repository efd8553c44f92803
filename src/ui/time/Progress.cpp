/*
 * Two bars that appear when given something to show: CountProgress hides itself after a delay,
 * while TimeProgress fills by the real clock and stays visible when full until StopCount.
 */
#include "ui/time/Progress.h"

#include "engine/scene/Object.h"
#include "engine/ui/Slider.h"

namespace Purrfold {

void CountProgress::OnCreated() {
    Owner().SetActive(false);
}

void CountProgress::SetCount(float maxCount, float currentCount) {
    Owner().SetActive(true);
    // 3 of 8 fills 0.375; a maximum of zero shows an empty bar.
    Need<ProgressBar>().SetValue(maxCount > 0 ? currentCount / maxCount : 0);
    _hiding = Service<Scheduler>().After(GameSeconds{2}, [this] { Owner().SetActive(false); });
}

void TimeProgress::StartCount(float seconds) {
    Owner().SetActive(true);
    _start = Service<Clocks>().Real().value;
    _total = std::nearbyint(seconds);
    _counting = true;
}

void TimeProgress::StopCount() {
    _counting = false;
    Owner().SetActive(false);
}

void TimeProgress::OnUpdate() {
    if (!_counting) return;
    const double passed = Service<Clocks>().Real().value - _start;
    // A time that rounds to zero, such as 0.4 seconds, counts as finished at once instead of
    // dividing by zero.
    const double part = _total > 0 ? passed / _total : 1;
    Need<ProgressBar>().SetValue(float(std::min(part, 1.0)));
    if (part >= 1) _counting = false;
}

} // namespace Purrfold
