// The shop of each event level, read when that level first asks for it.
#pragma once

#include "data/catalogue/ItemData.h"
#include "data/tables/CatalogueLoader.h"

namespace Purrfold {

struct EventShopItemData {
    const ItemData* Item = nullptr;
    SpriteHolder BackgroundImage;
    std::string CurrencyValue;
    StuffList StuffToShow;
    MoneyList Cost;
    float FreeInterval = 0; // seconds after a purchase until it is free again
    std::string Tape, StickerMultiplier;
    int Points = 0; // its price in the event's own money; 0: in that of the wallet

    int GetGemsCost() const { return Purrfold::GetGemsCost(Cost); }
};

class EventShopLoader : public CatalogueLoader<EventShopLoader> {
public:
    const std::vector<EventShopItemData*>& Load(const std::string& level);
    // Of the location that is open.
    const std::vector<EventShopItemData*>& GetEventShopItems();
    const EventShopItemData* Get(std::string_view itemName);
    const EventShopItemData* Get(const std::string& level, std::string_view itemName);

private:
    const NameMap<EventShopItemData>& Find(const std::string& level);

    NameMap<NameMap<EventShopItemData>> _levels;
};

} // namespace Purrfold
