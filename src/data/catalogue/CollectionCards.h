// Which items the collection book shows.
#pragma once

#include "data/catalogue/ItemData.h"

namespace Purrfold {

inline bool HasCard(const ItemData& item) {
    return item.InCollection && item.Type && item.Type->InCollection;
}

} // namespace Purrfold
