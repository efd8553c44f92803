/*
 * Works out which islands are bought from the clouds over the camp: an island counts as bought
 * when no unopened region carries its store identifier. InitLevelValues builds the list anew from
 * a camp, and OnIsleGiven adds single islands in between, so that a purchase shows before the next
 * rebuild.
 */
#include "state/money/BoughtCloudRegions.h"

#include "data/catalogue/ShopLoader.h"
#include "state/board/LevelJState.h"

namespace Purrfold {

BoughtCloudRegions& BoughtCloudRegions::Instance() {
    return Service<BoughtCloudRegions>();
}

bool BoughtCloudRegions::IsIslandBought(std::string_view storeId) const {
    return std::find(_boughtIsleStoreIDs.begin(), _boughtIsleStoreIDs.end(), storeId) !=
           _boughtIsleStoreIDs.end();
}

void BoughtCloudRegions::InitLevelValues(const LevelJState& camp) {
    // Without a field there is no camp to judge by, so the list stays as it was.
    if (camp.FieldMatrix.IsEmpty()) return;
    const auto isCovered = [&](const std::string& storeId) {
        return camp.CloudRegions && std::any_of(camp.CloudRegions->begin(), camp.CloudRegions->end(),
                                                [&](const CloudRegion& region) {
                                                    const PresetData* preset = region.Preset();
                                                    // An opened one keeps its place until the camp is built
                                                    // anew.
                                                    return !region.Matrix.IsEmpty() && preset &&
                                                           preset->StoreID == storeId;
                                                });
    };
    _boughtIsleStoreIDs.clear();
    // A camp without cloud regions covers nothing, so all islands are listed.
    for (const IsleData* isle : IsleLoader::Instance().GetAll())
        if (!isCovered(isle->StoreID)) _boughtIsleStoreIDs.push_back(isle->StoreID);
}

void BoughtCloudRegions::OnIsleGiven(const std::string& storeId) {
    // Identifiers that belong to no island are passed over, and a repeated one adds no second
    // entry.
    if (IsleLoader::Instance().ContainsKey(storeId) && !IsIslandBought(storeId))
        _boughtIsleStoreIDs.push_back(storeId);
}

} // namespace Purrfold
