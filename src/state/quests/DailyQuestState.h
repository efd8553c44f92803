// The quests of one server day, and how far the player is in the cycle of days.
#pragma once

#include "state/entities/StateFactory.h"
#include "state/quests/QuestState.h"
#include "state/save/Json.h"

namespace Purrfold {

struct DailyQuestState final : IQuestStateContainer, IStateRemoveable {
    OffsetDate LastDailyQuestDate; // server time at which the last new day began
    int LastQuestDayNumber = 0;

    void ProceedRemove() override {
        Quests.clear();
        FinishedQuests.Clear();
    }

    template <class Archive> void Fields(Archive& a) {
        QuestFields(a);
        a.Past("LastDailyQuestDate", LastDailyQuestDate);
        a("LastQuestDayNumber", LastQuestDayNumber);
    }
};

} // namespace Purrfold
