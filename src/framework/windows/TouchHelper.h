// The gate for touches: closed while anybody holds a lock.
#pragma once

#include "engine/input/Pointers.h"

#include <optional>
#include <vector>

namespace Purrfold {

class TouchHelper {
public:
    int Lock(); // an id that was never given before
    void Unlock(int id);
    bool IsLocked() const { return !_lockers.empty(); }

    // For those who look at touches themselves: the mouse counts as one. Nothing while locked, unless asked
    // to ignore that.
    enum class Lockers { Obey, Ignore };
    std::optional<TouchRecord> GetTouch(int touchNum, Lockers lockers = Lockers::Obey) const;

private:
    void Tell() const;

    int _lockerId = 0;
    std::vector<int> _lockers;
};

} // namespace Purrfold
