/*
 * Reads an event level's shop at its first request and answers later ones from memory. The public
 * calls all end in Find, and those without a level name take the location that is open at that
 * moment.
 */
#include "data/catalogue/EventShopLoader.h"

#include "data/ConditionSources.h"
#include "data/catalogue/ItemLoader.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

const NameMap<EventShopItemData>& EventShopLoader::Find(const std::string& level) {
    if (const auto* read = _levels.Find(level)) return *read;
    // Kept only when all of it could be read.
    NameMap<EventShopItemData> items;
    // The level's name is a folder here: "island" reads Levels\island\event_shop.
    ReadTable("Levels\\" + level + "\\event_shop", [&](const RecordReader& row) {
        const std::string name = row.Name(0, NameKind::Item);
        // The item's name is the key by which Get finds an entry, so it has to be unique within a
        // level.
        if (items.Contains(name)) throw std::runtime_error(name + " stands here twice");
        EventShopItemData item;
        item.Item = ItemLoader::Instance().Get(name);
        item.BackgroundImage = row.Image(1);
        item.CurrencyValue = row.String(2);
        item.StuffToShow = row.Stuffs(3);
        item.Cost = row.Money(4);
        item.FreeInterval = row.Float(5);
        item.Tape = row.String(6);
        item.StickerMultiplier = row.String(7);
        item.Points = row.Int(8, 0);
        items.Set(name, std::move(item));
    });
    // Callers get a reference to the stored table; the local one has been moved from and ends with
    // this call.
    return _levels.Set(level, std::move(items));
}

const std::vector<EventShopItemData*>& EventShopLoader::Load(const std::string& level) {
    return Find(level).InOrder();
}

const std::vector<EventShopItemData*>& EventShopLoader::GetEventShopItems() {
    return Load(std::string(Service<CurrentLocation>().Name()));
}

const EventShopItemData* EventShopLoader::Get(std::string_view itemName) {
    return Get(std::string(Service<CurrentLocation>().Name()), itemName);
}
const EventShopItemData* EventShopLoader::Get(const std::string& level, std::string_view itemName) {
    return Find(level).Find(itemName);
}

} // namespace Purrfold
