// The islands that the player owns, by the store's identifiers: those whose cloud over the camp is gone.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class LevelJState;

class BoughtCloudRegions {
public:
    static BoughtCloudRegions& Instance();

    bool IsIslandBought(std::string_view storeId) const;
    void InitLevelValues(const LevelJState& camp);
    void OnIsleGiven(const std::string& storeId); // also told when the store hands over a purchase

private:
    std::vector<std::string> _boughtIsleStoreIDs;
};

} // namespace Purrfold
