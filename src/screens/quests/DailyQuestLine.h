// One quest of the day: what it asks for, how far it is, and what it gives.
#pragma once

#include "engine/scene/Component.h"
#include "state/quests/QuestState.h"

namespace Purrfold {

class DailyQuestLine final : public Component {
public:
    // Without a running state the quest is done.
    void Show(const QuestData& quest, const QuestPointer& state);
    // Counts up from nothing to the end, as a quest that has just been finished.
    void CountUp(const QuestData& quest);

private:
    void ShowLook(const QuestData& quest);
    void ShowCount(int count, int target, float seconds = 0);
    void Advance(const QuestAimState& aim);
    Object& Check() const;
    Object& Goods() const;

    QuestPointer _state;
};

} // namespace Purrfold
