// What cats and items on a board have in common.
#pragma once

#include "engine/scene/Ref.h"
#include "framework/observe/Subscriptions.h"
#include "state/entities/StateFactory.h"

#include <string>

namespace Purrfold {

struct CatCollectionItemData;

struct CatItemState : ISubscription, IFactoryState {
    std::string Name; // in the catalogue

    Ref<Mortal> Script; // what moves or shows it; the board sets it

    // Its entry in the cats' collection: one and the same for its whole life.
    const std::shared_ptr<CatCollectionItemData>& GetCatCollectionItem();

protected:
    virtual CatCollectionItemData MakeCatCollectionItem() = 0;

private:
    std::shared_ptr<CatCollectionItemData> _collectionItem;
};

} // namespace Purrfold
