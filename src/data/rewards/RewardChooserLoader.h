// The reward choosers, `Data\reward_choosers`.
#pragma once

#include "data/formats/RewardChoosers.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

namespace Purrfold {

class RewardChooserLoader : public CatalogueLoader<RewardChooserLoader> {
public:
    RewardChooserLoader();

    // Never none: a name that the table lacks is a reward's name, or several between commas or on lines.
    const RewardChooserData* Get(std::string_view name);
    // Whether the table itself has it.
    bool Contains(std::string_view name) const { return _choosers.Contains(name); }
    const std::vector<RewardChooserData*>& GetAll() const { return _choosers.InOrder(); }

private:
    NameMap<RewardChooserData> _choosers;
    NameMap<RewardChooserData> _inline;
};

} // namespace Purrfold
