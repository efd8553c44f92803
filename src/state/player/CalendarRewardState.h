// How far the player is in the calendar of daily gifts.
#pragma once

#include "state/save/Json.h"

namespace Purrfold {

struct CalendarRewardState {
    OffsetDate LastRewardDate; // server time
    int LastRewardDayNumber = 0;

    template <class Archive> void Fields(Archive& a) {
        a.Past("LastRewardDate", LastRewardDate);
        a("LastRewardDayNumber", LastRewardDayNumber);
    }
};

} // namespace Purrfold
