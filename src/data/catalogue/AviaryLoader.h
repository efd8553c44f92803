// Buildings that the player upgrades state by state.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/tables/CatalogueLoader.h"
#include "data/tables/NameMap.h"

#include <map>

namespace Purrfold {

struct AviaryStateData {
    std::string Name;
    std::string ItemName; // stands for the aviary in this state
    SpriteHolder Image;
    int StarCount = 0; // that the player needs for it
    MoneyList Cost;
};

struct AviaryData {
    std::string Name, Label, Description;
    std::vector<const AviaryStateData*> States; // in the order of upgrades
};

class AviaryLoader : public CatalogueLoader<AviaryLoader> {
public:
    AviaryLoader();

    const AviaryData* Get(std::string_view name) const { return _aviaries.Find(name); }
    const std::vector<AviaryData*>& GetAll() const { return _aviaries.InOrder(); }
    const AviaryStateData* GetState(std::string_view aviaryName, std::string_view stateName) const;
    // None behind the last one.
    const AviaryStateData* GetNextState(std::string_view aviaryName, std::string_view stateName) const;

private:
    struct States {
        NameMap<AviaryStateData> byName;
        std::vector<const AviaryStateData*> inOrder;
        std::map<std::string, const AviaryStateData*, std::less<>> next;
    };
    const States* FindStates(std::string_view aviaryName) const;
    void LoadStates();
    void LoadAviaries();

    std::map<std::string, States, std::less<>> _states;
    NameMap<AviaryData> _aviaries;
};

} // namespace Purrfold
