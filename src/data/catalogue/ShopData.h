// What is sold: store products, shop slots, islands, links and promotional codes.
#pragma once

#include "data/catalogue/CatalogueEntry.h"

#include <map>

namespace Purrfold {

struct RewardData;
struct ItemData;

// A tab or slot type of the shop.
struct ShopItemTypeData {
    std::string Name, Label, Description;
    SpriteHolder Image;
    ConditionPointer Condition; // when it is shown
};

// A product bought with real money.
struct PresetData {
    int NumID = 0;
    std::string StoreID;
    std::string Description, View;
    double Price = 0; // shown, with the currency, while the store names none
    std::string Currency;
    MoneyList Money;
    std::vector<std::string> RewardIds;
    std::string Tape, StickerMultiplier;
    int SubscriptionDuration = 0; // days
    bool InShop = false;
    int Limit = 0; // purchases for each player; 0 or less: any number
    std::string IosStoreID;

    bool InLimit() const;
    std::string GetPrice() const;
    std::vector<const RewardData*> Rewards() const; // without unknown ones
    // One of them, rolled anew at each call: a caller that shows and gives it must keep it.
    StuffList Gift(int index) const;
    std::vector<std::string> Islands() const; // of the camp that it opens, by their store ids
};

struct ShopSlotData {
    std::string Name;
    MergeResultPointer Items;                 // the slot's item is drawn from these
    std::int64_t LifeTime = 0;                // seconds; 0 or less: for ever
    std::map<std::string, int> RequiredSlots; // and how often each must have been bought
    const ShopItemTypeData* Type = nullptr;
};

// An island of the camp that the store sells.
struct IsleData {
    std::string StoreID;
    SpriteHolder Sprite, SpriteWithoutBg;
    std::string Title, Description, DetailedDescription, Tape;
    int CatPower = 0;
    std::vector<std::string> RewardIds;

    std::vector<const RewardData*> Rewards() const; // none in the place of an unknown one
};

struct SocialNetworkData {
    std::string Title;
    SpriteHolder Image;
    std::string Url; // its name in the table of links
    std::string NotReceivedTranslationKey, ReceivedTranslationKey, ReceivedWindowTranslationKey;
    StuffPointer Reward;
    bool LocaleSensitive = false;
};

// Checked on the device alone, so it must give nothing of value.
struct PromoCodeData {
    std::string Code;
    ServerTime StartDate, EndDate;
    int UseCount = 0;
    std::vector<std::string> Rewards;

    bool IsAvailable() const;
    std::vector<const RewardData*> GetRewards() const;
};

} // namespace Purrfold
