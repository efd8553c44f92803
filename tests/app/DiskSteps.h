// Called before each step that changes what lies on the disk, from whichever thread takes it: what a game
// leaves behind that is killed right there.
#pragma once

#include <functional>

namespace Purrfold {
extern std::function<void()> beforeDiskStep;
}
