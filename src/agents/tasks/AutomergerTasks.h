// All that an automerger can do; `content/Behaviors/automerger.json` makes a life of it.
#pragma once

#include "agents/behavior/BehaviorGraph.h"

namespace Purrfold {

const BehaviorGraph& AutomergerGraph();

} // namespace Purrfold
