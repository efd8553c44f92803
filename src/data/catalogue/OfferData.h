// Offers that come and go, what subscriptions pay, and chests that take time to open.
#pragma once

#include "data/catalogue/CellTypes.h"

#include <string>
#include <vector>

namespace Purrfold {

struct RewardData;
struct PresetData;
struct IAPSettings;

struct SpecialOfferData {
    std::string Name, Label, Description;
    SpriteHolder Image;
    int PresetID = 0;
    int TimeToLive = 0; // seconds
    ServerTime DateToStart;
    bool IsEvent = false; // lives as long as its event
    // Seconds to the next offer of the chain, and the gift in between: after a purchase, and without one.
    int BuyCooldown = 0;
    const RewardData* BonusBuyReward = nullptr;
    int EndCooldown = 0;
    const RewardData* BonusEndReward = nullptr;
    std::string ChainName;

    const PresetData* Preset() const;
    const Purrfold::IAPSettings* IAPSettings() const;
};

// A player belongs to the offer groups whose conditions hold; the lowest priority number comes first.
struct ConditionPriorityData {
    std::string ConditionId;
    int Priority = 0;

    bool Check(const RewardOptions* options = nullptr) const;
};

struct OfferGroupsContent {
    std::string EntityType; // "special_offer" or "offers_showcase"
    std::string EntityId;
    const ConditionPriorityData* ConditionPriority = nullptr;
    std::string OfferGroup;
};

struct OfferGroupsData {
    std::string Id;
    std::vector<OfferGroupsContent> Content; // by priority
};

struct OffersShowcaseData {
    std::string Id, Title, Description, Image;
    std::vector<std::string> OffersIds;
    int AvailPurcahessCount = 0;
    int Duration = 0; // seconds
    std::string ViewBgSpriteName, ViewBgItemSpriteName;
    ServerTime DateToStart;
};

struct SubscriptionData {
    int PresetId = 0;
    std::string RewardId; // for asking in the shop: it opens the subscription's window
};

struct TimedChestData {
    std::string Name;
    int TimeToUnlock = 0; // seconds
    int BasicCost = 0;    // gems for opening it at once

    std::string ToString() const;
};

} // namespace Purrfold
