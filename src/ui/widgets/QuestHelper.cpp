/*
 * Keeps the lists of what a hand may point at and of what forbids it, and picks from them the one
 * to point at now. Helpers and hiders join the shared QuestHelpers when they are enabled and leave
 * it when they are disabled; Find goes through both lists anew at each call. Taps add to a named
 * counter, and ShowsItself reads that same counter to decide whether the hand still comes unasked.
 */
#include "ui/widgets/QuestHelper.h"

#include "board/rewards/CounterLists.h"
#include "data/formats/Cell.h"
#include "engine/platform/Screen.h"
#include "engine/scene/Object.h"
#include "engine/time/Clocks.h"
#include "engine/ui/Area.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "framework/windows/Window.h"
#include "state/board/LevelJState.h"
#include "state/outside/Location.h"
#include "ui/windows/CommonWindow.h"

#include <algorithm>

namespace Purrfold {

namespace {

// Takes out dead references along with the part itself; parts are compared by address, since
// several may share a name.
template <class Part> void Forget(std::vector<Ref<Part>>& parts, const Part& part) {
    std::erase_if(parts, [&](const Ref<Part>& one) { return !one || &*one == &part; });
}

// By another window: who follows the hand would press something there.
bool IsCovered(const QuestHelper& helper) {
    const Object* touched = Service<Interface>().At(helper.Middle());
    return touched && touched->FindInParents<Canvas>() != helper.Owner().FindInParents<Canvas>();
}

} // namespace

bool QuestHelper::ShowsItself() const {
    const auto& location = Service<Location>();
    const bool isBoardOver = !location.IsMap() && location.LevelState && location.LevelState->IsFinished;
    // Without a counter there is nothing to use up, so the hand keeps coming; with infinite the
    // counter isn't looked at.
    return autoShow && !isBoardOver && (infinite || tapCounter.empty() || Counters::Get(tapCounter) <= 0);
}

bool QuestHelper::IsInWindow() const {
    for (const Object* one = &Owner(); one; one = one->Parent())
        if (one->Find<Window>() || one->Find<CommonWindow>()) return true;
    return false;
}

Vec2 QuestHelper::Middle() const {
    // Layout changes still waiting are applied first, or the middle could be that of an earlier
    // arrangement.
    Service<Interface>().ArrangeChanged();
    return Area::Of(Owner()).Outer().Center();
}

void QuestHelper::OnStarted() {
    if (name.empty()) name = Owner().name;
}

void QuestHelper::OnEnabled() {
    Service<QuestHelpers>().shown.push_back(*this);
}
void QuestHelper::OnDisabled() {
    Forget(Service<QuestHelpers>().shown, *this);
}

// A quick second tap counts once more; where a double tap is asked for it is the only one that counts.
void QuestHelper::OnPointerClick(const Touch&) {
    constexpr double doubleClick = 0.6;
    const double now = Service<Clocks>().Game().value;
    // A second tap leaves _lastClick as it was: of taps at 1.0, 1.4 and 1.7 the last is past 1.6
    // and begins a new pair. They add 1, 2 and 1, or 0, 1 and 0 with doubleTap.
    const bool isSecond = _lastClick >= 0 && now <= _lastClick + doubleClick;
    if (!isSecond) _lastClick = now;
    Counters::Increment(tapCounter, int(isSecond) + int(!doubleTap));
}

bool QHHider::Hides(std::string_view name) const {
    const auto hidden = SplitWithoutEmpty(names, " ");
    return std::ranges::find(hidden, name) != hidden.end();
}
void QHHider::OnEnabled() {
    Service<QuestHelpers>().hiders.push_back(*this);
}
void QHHider::OnDisabled() {
    Forget(Service<QuestHelpers>().hiders, *this);
}

QuestHelper* QuestHelpers::Find(std::string_view name, bool isWindowOpen) const {
    if (std::ranges::any_of(hiders, [&](const auto& hider) { return hider && hider->Hides(name); }))
        return nullptr;
    const Rect frame{0, 0, Service<Screen>().size.x, Service<Screen>().size.y};
    QuestHelper* found = nullptr;
    for (const Ref<QuestHelper>& helper : shown) {
        if (!helper || helper->name != name || helper->IsInWindow() != isWindowOpen) continue;
        // One that is off the frame or covered is passed over, so another of the same name can
        // still be found.
        if (!frame.Contains(helper->Middle()) || IsCovered(*helper)) continue;
        found = helper.Get();
        if (!isWindowOpen) break;
    }
    return found;
}

} // namespace Purrfold
