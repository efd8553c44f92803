// Bars that show themselves while there is something to follow.
#pragma once

#include "engine/scene/Component.h"

namespace Purrfold {

// How many are left of so many. Hides two seconds after the last change.
class CountProgress final : public Component {
public:
    void SetCount(float maxCount, float currentCount);
    void OnCreated() override;

private:
    Connection _hiding;
};

// How much of a time has passed, in whole seconds and also while the game is paused.
class TimeProgress final : public Component {
public:
    void StartCount(float seconds);
    void StopCount();
    void OnUpdate() override;

private:
    double _start = 0, _total = 1;
    bool _counting = false;
};

} // namespace Purrfold
