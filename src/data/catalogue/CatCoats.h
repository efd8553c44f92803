// Kittens of the commonest family come in several coats, so that no two beside each other look the same.
#pragma once

#include "data/catalogue/CatData.h"

#include <array>
#include <cstdint>

namespace Purrfold {

// The skeleton that shows this very cat. Grown cats look like their kind.
inline std::string CoatOf(const CatData& kind, std::int64_t cat) {
    static const std::array<std::string, 3> coats{"cat/ginger/kitten", "cat/tabby/kitten",
                                                  "cat/tuxedo/kitten"};
    if (kind.Level > 1 || kind.Skeleton != coats.front()) return kind.Skeleton;
    return coats[std::size_t(cat) % coats.size()];
}

} // namespace Purrfold
