// The thirteen providers of the start-up tables, in the order in which they load.
#pragma once

#include "engine/base/GameContext.h"

#include <vector>

namespace Purrfold {

class ISettings;

// Binds each by its interface, together with the texts' `ITranslateManager`.
void BindSettings(GameContext& context);
std::vector<ISettings*> AllSettings(GameContext& context);

} // namespace Purrfold
