// What one quest of the season's road asks for. Without a pass a quest whose day is still to come only tells
// when that is.
#pragma once

#include "engine/scene/Component.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

int NumberInSeason(const SeasonQuestData& quest); // from 1

class BaseSeasonWindowQuestInfo : public Component {
public:
    void Init(const SeasonQuestData& quest);
    void UpdateView(const QuestPointer& running); // none: it has not begun
    void OnDisabled() override;

protected:
    const SeasonQuestData* _data = nullptr;

private:
    void DrawProgress(const QuestState& quest);
};

class SeasonWindowQuestFreeInfo final : public BaseSeasonWindowQuestInfo {
public:
    void UpdateView(const QuestPointer& running);
    void UpdateView(); // it has not begun
};

class SeasonWindowQuestPaidInfo final : public BaseSeasonWindowQuestInfo {};

} // namespace Purrfold
