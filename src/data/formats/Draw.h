// The one way in which lists of stuff, pools and merge results are drawn from.
#pragma once

#include "data/formats/StuffBase.h"
#include "engine/base/GameContext.h"
#include "engine/base/Random.h"

#include <vector>

namespace Purrfold {

// The entry whose share of the whole weight holds a drawn number; none when it is the very total.
template <class Entry> const Entry* PickByWeight(const std::vector<Entry>& entries) {
    float total = 0;
    for (const Entry& entry : entries)
        total += entry->Weight;
    const float drawn = Service<Random>().Range(0.f, total);
    float sum = 0;
    for (const Entry& entry : entries)
        if ((sum += entry->Weight) > drawn) return &entry;
    return nullptr;
}

// Entries parted by how they are drawn. Those with a negative weight, or a chance above 100, are left out.
template <class Entry> struct DrawClasses {
    std::vector<Entry> guaranteed, chance, weighted;

    explicit DrawClasses(const std::vector<Entry>& entries) {
        for (const Entry& entry : entries) {
            if (entry->Weight > 0) {
                weighted.push_back(entry);
            } else if (entry->Weight == 0 && entry->Chance < 100) {
                chance.push_back(entry);
            } else if (entry->Weight == 0 && entry->Chance == 100) {
                guaranteed.push_back(entry);
            }
        }
    }

    // All guaranteed entries, at most one weighted one, then the chance ones that pass. A weighted entry with
    // a chance below 100 is rolled last. A single weighted entry needs no draw.
    std::vector<Entry> Draw() && {
        const Entry* picked = weighted.size() == 1 ? &weighted[0]
                              : weighted.empty()   ? nullptr
                                                   : PickByWeight(weighted);
        if (picked) ((*picked)->Chance < 100 ? chance : guaranteed).push_back(*picked);
        for (const Entry& entry : chance)
            if (RollChance(entry->Chance)) guaranteed.push_back(entry);
        return std::move(guaranteed);
    }
};

} // namespace Purrfold
