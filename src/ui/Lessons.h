// What home teaches waits for a rest, as all does that comes by itself: else a lesson covers what its quest
// has just brought, and whoever moves one thing after another drops the next one into it. It is owed until
// it was read.
#pragma once

#include "engine/base/Connection.h"

namespace Purrfold {

class Lessons {
public:
    // Now. If not, the debts are settled anew when the moment has come.
    bool MayBegin();

private:
    static bool IsQuiet();
    void Look();

    Connection _looking;
};

} // namespace Purrfold
