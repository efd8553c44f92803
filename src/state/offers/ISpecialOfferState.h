// What the offer tray needs to know of a special offer or a showcase.
#pragma once

#include "state/entities/StateFactory.h"

#include <string>

namespace Purrfold {

struct ISpecialOfferState : IStateRemoveable {
    std::string Name;
    std::int64_t CreateTime = 0; // server seconds at which the player got it

    virtual bool IsInActivePeriod() const = 0;
    virtual std::int64_t EndTimestamp() const = 0; // server seconds; 0: it stays
    bool IsExpired() const;
};

} // namespace Purrfold
