// The gate for touches: closed while anybody holds a lock.
#pragma once

#include <vector>

namespace Purrfold {

class TouchHelper {
public:
    int Lock(); // an id that was never given before
    void Unlock(int id);
    bool IsLocked() const { return !_lockers.empty(); }

private:
    void Tell() const;

    int _lockerId = 0;
    std::vector<int> _lockers;
};

} // namespace Purrfold
