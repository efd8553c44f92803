/*
 * Reads what is on sale from "shop_items" and works out the price and buy cap of an entry when
 * asked. A repeated ID throws out of the row reader, so it is not merely skipped. An entry keeps
 * only the name of what it sells; GetShopItemData looks that name up in the catalogues at each
 * call.
 */
#include "data/settings/ShopItemSettings.h"

#include "data/catalogue/CatLoader.h"
#include "data/catalogue/GoodsLoader.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"
#include "engine/base/Random.h"

namespace Purrfold {

void CSVResourceShopItemSettingsProvider::Load() {
    _settings = {};
    ReadTable("shop_items", [this](const RecordReader& row) {
        ShopItemSettings item;
        item.ID = row.String(0);
        if (_settings.Contains(item.ID)) throw std::runtime_error(item.ID + " stands here twice");
        item.ShopItemName = row.OptionalName(1, NameKind::ShopItemData, "thing on sale");
        item.Image = row.Image(2);
        item.UnavailableImage = row.Image(3);
        item.Cost = row.Money(4);
        item.CostProgress = row.Money(5);
        // Cells 6 and 7 belong to nobody.
        item.MaxMoney = row.Money(8);
        item.StarCount = row.Int(9);
        item.MaxStarCount = row.Int(10);
        item.ItemsToUnlock = ItemParser::ParseArray(row.Text(11));
        item.TapToOpen = row.Bool(12);
        item.BuyCap = row.IntRange(13);
        _settings.Set(item.ID, item);
    });
}

// Cost plus progress, held down by MaxMoney for each currency. With a cost of 100, progress that
// comes to 60 for this count and a most of 150, the price is 150, not 160.
MoneyList ShopItemSettings::GetCostWithProgress(int count) const {
    std::map<MoneyName, int> amounts; // in the order of currencies
    for (const StuffMoney& money : Cost)
        amounts[money.Name] = money.GetCount();
    // A currency that Cost lacks starts at 0 here, so progress alone can bring it into the price.
    for (const StuffMoney& money : CostProgress)
        amounts[money.Name] += money.MultiplyCount(count);
    for (const StuffMoney& most : MaxMoney) {
        // Looked up with find, since [] would add an entry of 0 for a currency that the price
        // doesn't have.
        const auto amount = amounts.find(most.Name);
        if (amount != amounts.end()) amount->second = std::min(amount->second, most.GetCount());
    }
    MoneyList price;
    for (const auto& [name, amount] : amounts)
        price.emplace_back(name, amount);
    return price;
}

// Draws anew at each call: a cap from 2 to 5 gives 2, 3 or 4.
int ShopItemSettings::GetBuyCap() const {
    return Service<Random>().Range(BuyCap.Min, BuyCap.Max);
}

// A name that stands in several catalogues means the item first, then the cat, then the good.
const IShopItemData* ShopItemSettings::GetShopItemData() const {
    if (const auto* item = ItemLoader::Instance().Get(ShopItemName)) return item;
    if (const auto* cat = CatLoader::Instance().Get(ShopItemName)) return cat;
    const GoodsData* good = GoodsLoader::Instance().Get(ShopItemName);
    return good ? &good->AsShopItem() : nullptr;
}

} // namespace Purrfold
