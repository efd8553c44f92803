/*
 * Keeps the list of named things that are enabled now, and counts the taps on them.
 */
#include "screens/quests/QuestHelper.h"

#include "board/rewards/CounterLists.h"
#include "engine/time/Clocks.h"

#include <algorithm>

namespace Purrfold {

bool QuestHelper::ShowsItself() const {
    // With a counter, the hand shows itself until the first counted tap, unless it is infinite.
    return autoShow && (infinite || tapCounter.empty() || Counters::Get(tapCounter) <= 0);
}

void QuestHelper::OnStarted() {
    if (name.empty()) name = Owner().name;
}

void QuestHelper::OnEnabled() {
    Service<QuestHelpers>().shown.push_back(*this);
}
void QuestHelper::OnDisabled() {
    // Empty references are cleared out along the way.
    std::erase_if(Service<QuestHelpers>().shown,
                  [&](const auto& helper) { return !helper || &*helper == this; });
}

// A double tap counts once where one is asked for.
void QuestHelper::OnPointerClick(const Touch&) {
    constexpr double doubleClick = 0.6;
    const double now = Service<Clocks>().Game().value;
    const bool isSecond = _lastClick >= 0 && now <= _lastClick + doubleClick;
    // The time stays that of the first tap: after 10.0, a tap at 10.5 is a second one, and one at
    // 10.7 begins anew.
    if (!isSecond) _lastClick = now;
    if (isSecond || !doubleTap) Counters::Increment(tapCounter, 1);
}

bool QuestHelpers::Contains(std::string_view name) const {
    return std::ranges::any_of(shown, [&](const auto& helper) { return helper && helper->name == name; });
}

} // namespace Purrfold
