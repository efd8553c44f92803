// The products sold for real money, with their limits and the gift that changes by the hour.
#pragma once

#include "data/catalogue/CellTypes.h"
#include "data/settings/Settings.h"

namespace Purrfold {

struct RewardData;
struct StoreProduct;

// In the store's own numbering.
enum class StoreProductType { Consumable = 0, Subscription = 2 };

struct IAPSettings {
    int Id = -1;
    std::string ProductId; // also names the player's purchase counter
    std::string Description, View;
    MoneyList Money;
    std::vector<std::string> RewardIds;
    std::string Tape, StickerMultiplier;
    StoreProductType Type = StoreProductType::Consumable;
    int SubscriptionDuration = 0; // days
    bool InShop = false;
    int Limit = 0; // 0 or less: any number
    double PresetPrice = 0;
    std::string PresetCurrency, IOSProductId;

    const StoreProduct* GetProduct() const; // none that the store doesn't know
    std::string GetPrice() const;
    bool InLimit() const;

    // The gift of the moment, the same for all players; -1, "" and none when there is none.
    int GetCurrentRewardIndex() const;
    std::string GetCurrentRewardId() const;
    const RewardData* GetCurrentReward() const;
};

class IIAPSettingsProvider : public ISettings {
public:
    // Every product, or only those that the store knows.
    virtual std::vector<const IAPSettings*> GetSettings(bool validOnly) const = 0;
};

class CSVResourceIAPSettingsProvider final : public SettingsProvider<IIAPSettingsProvider> {
public:
    std::vector<const IAPSettings*> GetSettings(bool validOnly) const override;

protected:
    void Load() override;

private:
    std::vector<IAPSettings> _settings;
};

// The first with this number; none when there is none.
const IAPSettings* FindIAPSettings(int id);
inline bool IsProduct(const IAPSettings* preset, const std::string& productId) {
    return preset && preset->ProductId == productId;
}

} // namespace Purrfold
