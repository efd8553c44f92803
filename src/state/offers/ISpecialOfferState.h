// What the offer tray needs to know of a special offer or a showcase.
#pragma once

#include "state/entities/StateFactory.h"

#include <string>

namespace Purrfold {

struct ISpecialOfferState : IStateRemoveable {
    std::string Name;
    std::int64_t CreateTime = 0; // server seconds at which the player got it

    virtual bool IsInActivePeriod() const = 0;
    virtual bool IsExpired() const = 0;
};

} // namespace Purrfold
