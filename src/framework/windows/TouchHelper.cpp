/*
 * Keeps a list of lock ids and tells Pointers after each change whether any is left, so touches
 * open again only when the last holder has unlocked.
 */
#include "framework/windows/TouchHelper.h"

#include "engine/base/GameContext.h"

namespace Purrfold {

int TouchHelper::Lock() {
    _lockers.push_back(++_lockerId);
    Tell();
    return _lockerId;
}

void TouchHelper::Unlock(int id) {
    // An unknown or already released id removes nothing, so unlocking twice doesn't open another
    // holder's lock.
    std::erase(_lockers, id);
    Tell();
}

std::optional<TouchRecord> TouchHelper::GetTouch(int touchNum, Lockers lockers) const {
    const auto& touches = Service<Pointers>().Touches();
    if ((IsLocked() && lockers == Lockers::Obey) || touchNum < 0 || touchNum >= int(touches.size()))
        return {};
    TouchRecord touch = touches[std::size_t(touchNum)];
    // A mouse button that is held always counts as moving.
    if (touch.id == PointerEvent::Mouse && touch.phase == TouchPhase::Stationary)
        touch.phase = TouchPhase::Moved;
    return touch;
}

void TouchHelper::Tell() const {
    Service<Pointers>().SetLocked(IsLocked());
}

} // namespace Purrfold
