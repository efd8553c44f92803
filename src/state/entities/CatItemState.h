// What cats and items on a board have in common.
#pragma once

#include "engine/scene/Ref.h"
#include "framework/observe/Subscriptions.h"
#include "state/entities/StateFactory.h"

#include <string>

namespace Purrfold {

struct CatItemState : ISubscription, IFactoryState {
    std::string Name; // in the catalogue

    Ref<Mortal> Script; // the scene's component that shows it; the board sets it
};

} // namespace Purrfold
