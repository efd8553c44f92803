/*
 * Counts down to a moment of the server's clock and then runs an action once. Both forms of
 * StartCount end in a stored timestamp, and OnUpdate compares it with the clock, so slow frames
 * add no drift.
 */
#include "ui/time/CountDown.h"

#include "data/formats/CatalogueLookups.h"
#include "engine/ui/Label.h"
#include "state/Clock.h"

namespace Purrfold {

// Negative times count as 0, and fractions are rounded: 2.6 becomes 3 seconds.
void CountDown::StartCount(double seconds, std::function<void()> action) {
    StartCount(Now().PlusSeconds(std::int64_t(std::nearbyint(std::max(seconds, 0.0)))), std::move(action));
}

void CountDown::StartCount(ServerTime end, std::function<void()> action) {
    _timestamp = end.UnixSeconds();
    _action = std::move(action);
    _isActive = true;
    Owner().SetActive(true);
    _lastLeftTime = std::max<std::int64_t>(_timestamp - NowSeconds(), 0);
    Draw(_lastLeftTime);
}

// Drops the action without running it.
void CountDown::StopCount() {
    _isActive = false;
    _action = nullptr;
    Owner().SetActive(false);
}

// Keeps a count that was started before this call visible.
void CountDown::OnStarted() {
    if (!_isActive) Owner().SetActive(false);
}

void CountDown::OnUpdate() {
    if (!_isActive) return;
    const std::int64_t left = _timestamp - NowSeconds();
    // Redraws only when the whole second changes.
    if (left == _lastLeftTime) return;
    _lastLeftTime = left;
    if (left > 0) return Draw(left);
    // The action may start it anew.
    const auto action = std::move(_action);
    // The action is moved out first because StopCount clears it, and it runs last so that a count
    // it starts isn't stopped again.
    StopCount();
    if (action) action();
}

void CountDown::Draw(std::int64_t left) {
    const std::string time = TimeUtil::Format(double(left), _timeFormat);
    Label* label = FindInChildren<Label>();
    if (label) label->SetText(key.empty() ? time : Labelled(Translate(key), time));
}

} // namespace Purrfold
