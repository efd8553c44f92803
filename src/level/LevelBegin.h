// What happens when a board's scene stands: the clock of a speed level, the windows before the first play,
// and the result of a level that was won before.
#pragma once

namespace Purrfold {

class Object;
class World;

void BeginLevel(World& world, Object& hub);

} // namespace Purrfold
