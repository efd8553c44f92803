// Picking from lists: by chance, by weight, by the smallest key.
#pragma once

#include "engine/base/GameContext.h"
#include "engine/base/Random.h"

#include <iterator>
#include <stdexcept>
#include <utility>

namespace Purrfold {

// An element chosen with probability proportional to its weight; nullptr when there is none to choose.
template <class List, class Weight>
auto RandomElementByWeight(List& list, Weight weightOf) -> decltype(&*std::begin(list)) {
    float total = 0;
    for (const auto& element : list)
        total += float(weightOf(element));
    const float drawn = Service<Random>().Range(0.f, total);
    float sum = 0;
    decltype(&*std::begin(list)) last = nullptr;
    for (auto& element : list) {
        const float weight = float(weightOf(element));
        if (weight <= 0) continue;
        last = &element;
        if (drawn <= (sum += weight)) break;
    }
    return last;
}

template <class List> void Shuffle(List& list) {
    for (int n = int(std::size(list)); n > 1; --n)
        std::swap(list[std::size_t(Service<Random>().Range(0, n))], list[std::size_t(n - 1)]);
}

// The first of those with the smallest key.
template <class List, class Key> auto& MinBy(List& list, Key keyOf) {
    auto best = std::begin(list);
    if (best == std::end(list)) throw std::invalid_argument("Sequence is empty.");
    for (auto next = std::next(best); next != std::end(list); ++next)
        if (keyOf(*next) < keyOf(*best)) best = next;
    return *best;
}

} // namespace Purrfold
