// The check mark on a reward that the player has. When it has just come it is stamped on.
#pragma once

namespace Purrfold {

class Object;

void ShowCheck(Object& check, bool isShown);
// After a moment the goods jump and the mark falls onto them.
void StampCheck(Object& check, Object& goods, float delay = 0.5f);

} // namespace Purrfold
