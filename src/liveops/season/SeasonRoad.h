// The right side of the season's window: the road of its quests, the last one first, with three rewards each.
#pragma once

#include "engine/scene/Component.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

class ComponentRegistry;

// One quest of the road and its three rewards.
class SeasonWindowQuest final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season, const SeasonQuestData& quest);
    void UpdateView();
    const SeasonQuestData& Data() const { return *_data; }
    bool IsCurrent() const { return _isCurrent; }
    Signal<> asked; // what it wants

private:
    void DrawReward(SeasonTrack track);
    void Claim(SeasonTrack track);

    std::shared_ptr<SeasonState> _season;
    const SeasonQuestData* _data = nullptr;
    bool _isCurrent = false;
};

class SeasonWindowRight final : public Component {
public:
    void Init(std::shared_ptr<SeasonState> season);

private:
    void UpdateQuests(const QuestPointer& changed);
    void ShowInfo(const SeasonQuestData& quest);
    void HideInfo();
    Task<> ShowCurrent();

    std::shared_ptr<SeasonState> _season;
    std::vector<SeasonWindowQuest*> _quests;
};

void AddSeasonRoad(ComponentRegistry& registry);

} // namespace Purrfold
