/*
 * Turns a unit, moves it one step at a time, and counts its gestures, writing places straight into
 * the saved position.
 */
#include "agents/Unit.h"

namespace Purrfold {

void Unit::Face(Vec2 target) {
    // 0.03 of a cell.
    constexpr float margin = 3 / UNITS_PER_CELL; // it does not turn for a trifle
    if (std::abs(target.x - _at.X) > margin) looksLeft = target.x < _at.X;
}

bool Unit::StepTowards(Vec2 target, float length) {
    const Vec2 way = target - Place();
    const float distance = way.Length();
    isWalking = distance > 0;
    // Given a length of 0 or more, a distance of 0 ends here, so the division below never meets
    // it.
    if (distance <= length) {
        SetPlace(target);
        return true;
    }
    SetPlace(Place() + way * (length / distance));
    return false;
}

void Unit::Play(std::string clip, bool isLooping) {
    // The count rises even for the same clip.
    _gesture = {std::move(clip), isLooping, _gesture.count + 1};
}

} // namespace Purrfold
