/*
 * Picks the next action whenever none is running and no pause is left. The order of the list is
 * the priority, and a started action stays current until CompleteAction is called.
 */
#include "agents/FiniteMachine.h"

#include <algorithm>
#include <utility>

namespace Purrfold {

void FiniteMachine::SetupFiniteMachine(std::function<bool()> returnCondition, std::vector<Action> actions) {
    _returnCondition = std::move(returnCondition);
    _actions = std::move(actions);
}

void FiniteMachine::Update(float seconds) {
    if (IsThinking())
        _thinksFor -= seconds;
    else if (CurrentAction == CatAction::NONE)
        Analyze();
}

void FiniteMachine::Analyze() {
    if (_returnCondition && _returnCondition()) return;
    // Cleared before it is tried: a forced action that cannot start, or is not in the list, gives
    // way to the usual order.
    const CatAction forced = std::exchange(ForcedNextAction, CatAction::NONE);
    if (forced != CatAction::NONE && TryToStart(forced)) return;
    for (const Action& action : _actions)
        if (TryToStart(action.code)) return;
    constexpr float thinking = 1;
    _thinksFor = thinking;
}

// Current before it starts: it may already be over when its start returns.
bool FiniteMachine::TryToStart(CatAction code) {
    const auto action = std::ranges::find(_actions, code, &Action::code);
    if (action == _actions.end()) return false;
    const CatAction before = std::exchange(CurrentAction, code);
    if (action->start()) return true;
    // A failed start leaves no trace, so the next action can be tried.
    CurrentAction = before;
    return false;
}

} // namespace Purrfold
