// What a named reward is: what it gives, how, and for what price.
#pragma once

#include "data/formats/StuffMoney.h"

namespace Purrfold {

struct MultiStuffData;
struct PresetData;

enum class RewardMethod {
    INSTANT = 1,
    BUBBLE = 2,
    SERIAL = 3,
    CHEST = 4,
    CAMP = 5,
    NURSERY = 6,
    PRESET = 7,
    IAPCHEST = 8,
    EVENT_LEVEL = 9,
};
constexpr auto EnumNames(RewardMethod) {
    return std::to_array<EnumName<RewardMethod>>({{"INSTANT", RewardMethod::INSTANT},
                                                  {"BUBBLE", RewardMethod::BUBBLE},
                                                  {"SERIAL", RewardMethod::SERIAL},
                                                  {"CHEST", RewardMethod::CHEST},
                                                  {"CAMP", RewardMethod::CAMP},
                                                  {"NURSERY", RewardMethod::NURSERY},
                                                  {"PRESET", RewardMethod::PRESET},
                                                  {"IAPCHEST", RewardMethod::IAPCHEST},
                                                  {"EVENT_LEVEL", RewardMethod::EVENT_LEVEL}});
}

// A reference to a pool, which is a larger random bundle.
struct MultiStuffListItem {
    std::string MultiStuff; // the pool's name
    float Chance = 100, Weight = 0;
    ConditionPointer Conditions;

    const MultiStuffData* Get() const; // logs a missing one
};
using MultiStuffList = std::vector<MultiStuffListItem>;

struct MultiStuffData {
    std::string Name;
    StuffList Stuff;
    MultiStuffList MultiStuff; // drawn once in each iteration
    int Min = 0, Max = 0;      // iterations
    int TypesCount = 0;        // the most kinds of things that may come out
    // Drawn, in this order, while fewer kinds came out.
    MultiStuffList DefaultMultiStuff;
    StuffList DefaultStuff;

    std::string ToString() const;
};

struct RewardData {
    std::string Name;
    RewardMethod Method = RewardMethod::INSTANT;
    StuffList Stuff;
    MultiStuffList MultiStuff;
    int PresetId = 0; // a store preset behind it; 0 or less: none
    MoneyList Cost;
    std::string VideoPlacementName; // a rewarded video that pays for it; empty: none
    bool IsMoveCamera = false;
    bool AmplitudeLog = false; // giving it is reported to product analytics

    bool IsPreset() const { return VideoPlacementName.empty() && PresetId > 0; }
    const PresetData* Preset() const;
    std::string ToString() const;
};
using RewardList = std::vector<const RewardData*>;

} // namespace Purrfold
