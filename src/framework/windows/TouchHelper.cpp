#include "framework/windows/TouchHelper.h"

#include "engine/base/GameContext.h"
#include "engine/input/Pointers.h"

namespace Purrfold {

int TouchHelper::Lock() {
    _lockers.push_back(++_lockerId);
    Tell();
    return _lockerId;
}

void TouchHelper::Unlock(int id) {
    std::erase(_lockers, id);
    Tell();
}

void TouchHelper::Tell() const { Service<Pointers>().SetLocked(IsLocked()); }

} // namespace Purrfold
