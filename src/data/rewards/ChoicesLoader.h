// Chests from which the player picks, `Data\choices`.
#pragma once

#include "data/formats/RewardData.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

namespace Purrfold {

struct ChoiceData {
    std::string Name;
    MultiStuffList MultiStuff; // the candidates
    int ChoiceCount = 0;       // how many the player picks
    MoneyList RerollCost;      // for new candidates

    std::string ToString() const;
};

class ChoicesLoader : public CatalogueLoader<ChoicesLoader> {
public:
    ChoicesLoader();
    const ChoiceData* Get(std::string_view name) const { return _choices.Find(name); }
    const std::vector<ChoiceData*>& GetAll() const { return _choices.InOrder(); }

private:
    NameMap<ChoiceData> _choices;
};

} // namespace Purrfold
