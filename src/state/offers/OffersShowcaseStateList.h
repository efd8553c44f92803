// The player's showcases, each name once.
#pragma once

#include "framework/observe/UniqueEntityList.h"
#include "state/offers/OffersShowcaseState.h"

namespace Purrfold {

// Equality for the showcase list goes by Name, so two separate objects with one name are
// duplicates; a null pointer equals only another null and is never read through.
struct OffersShowcaseStateComparer {
    using Pointer = std::shared_ptr<OffersShowcaseState>;
    bool operator()(const Pointer& a, const Pointer& b) const { return a && b ? a->Name == b->Name : a == b; }
};

class OffersShowcaseStateList final : public UniqueEntityList<std::shared_ptr<OffersShowcaseState>> {
public:
    OffersShowcaseStateList()
        : UniqueEntityList(OffersShowcaseStateComparer{}) {}
};

} // namespace Purrfold
