// What the soft-currency shop sells, and the price that rises with every purchase.
#pragma once

#include "data/catalogue/ShopData.h"
#include "data/settings/Settings.h"

namespace Purrfold {

struct ShopItemSettings {
    std::string ID, ShopItemName;
    SpriteHolder Image, UnavailableImage;
    MoneyList Cost, CostProgress, MaxMoney;
    int StarCount = 0, MaxStarCount = 0;
    std::vector<const ItemData*> ItemsToUnlock;
    bool TapToOpen = false;
    IntRange BuyCap; // its upper end is excluded

    // The price after so many purchases. It may have random parts: draw it once and keep it.
    MoneyList GetCostWithProgress(int count) const;
    int GetBuyCap() const;
    // The item, cat or good that is sold; none when no table has its name.
    const IShopItemData* GetShopItemData() const;
};

class IShopItemSettingsProvider : public ISettings {
public:
    virtual const NameMap<ShopItemSettings>& Settings() const = 0;
};

class CSVResourceShopItemSettingsProvider final : public SettingsProvider<IShopItemSettingsProvider> {
public:
    const NameMap<ShopItemSettings>& Settings() const override { return _settings; }

protected:
    void Load() override;

private:
    NameMap<ShopItemSettings> _settings;
};

} // namespace Purrfold
