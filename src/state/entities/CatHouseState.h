// A place where cats sleep. Which cats is not saved: each cat knows its house.
#pragma once

#include "engine/scene/Ref.h"
#include "framework/observe/UniqueEntityList.h"
#include "state/entities/StateFactory.h"

namespace Purrfold {

struct CatState;

struct CatHouseState final : IFactoryState {
    std::int64_t StartSleepTime = 0; // server seconds; 0: nobody sleeps

    // Filled while the board is played.
    UniqueEntityList<std::int64_t> CatIDs, IdleCatIDs;
    EntityList<std::shared_ptr<CatState>> Cats;
    std::vector<std::shared_ptr<CatState>> IdleCats;
    Ref<Mortal> Script;

    void ProceedRemove() override;

    template <class Archive> void Fields(Archive& a) {
        a("ID", ID);
        a.Past("StartSleepTime", StartSleepTime);
    }
};

} // namespace Purrfold
