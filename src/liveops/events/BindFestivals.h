// What the composition root calls for all that is seen of live events. Start with WorldEvent.h.
#pragma once

namespace Purrfold {

class GameContext;
void BindFestivals(GameContext& context);

} // namespace Purrfold
