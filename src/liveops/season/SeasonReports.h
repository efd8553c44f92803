// What the game reports about the season's windows.
#pragma once

#include "data/catalogue/EventData.h"

#include <string>
#include <string_view>

namespace Purrfold::SeasonReports {

// How a window was opened and left, and after how many seconds.
struct Visit {
    bool isAuto = false; // it opened by itself
    std::string_view left;
    int seconds = 0;
};
void Announced(const std::string& season, const Visit& visit);
void Seen(const std::string& season, const Visit& visit);
void ShowcaseSeen(const std::string& season, SeasonSubscriptionType owned);
void PassSeen(const std::string& season, SeasonSubscriptionType owned);
void LeftRewardsSeen(const std::string& season);

} // namespace Purrfold::SeasonReports
