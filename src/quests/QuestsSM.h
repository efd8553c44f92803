// Runs the quests of one container: offers those that may run, counts their aims, and lets the next one
// follow.
#pragma once

#include "data/catalogue/QuestData.h"
#include "state/quests/QuestState.h"

namespace Purrfold {

class WorldQuests;

class QuestsSM {
public:
    struct Options {
        int maxQuests = 0; // that the player sees at once; 0 is the game's own number
        std::string_view container = "LevelJState"; // for the log
        Purrfold::RewardGiveMoment rewardGiveMoment = Purrfold::RewardGiveMoment::FINISH;
    };
    using Models = std::vector<const QuestData*>; // in the order in which they are offered

    QuestsSM(WorldQuests& quests, IQuestStateContainer& container, Models models, Options options);

    // Goes on with the saved quests and offers new ones. Once, when everybody can hear of it.
    void Begin();
    // Looks again at which quests may run: a date, the player's stars or a pass may have changed that.
    void InitQuests();
    void ProgressAim(std::string_view code, const AimParameters& parameters);

    const Models& QuestModels() const { return _models; }
    std::string Describe() const; // for the log
    const std::vector<QuestPointer>& Quests() const { return _container.Quests; }
    QuestPointer CurrentOfGroup(std::string_view group) const;
    bool Holds(const QuestState& quest) const;
    bool IsDone(const QuestData& quest) const { return _container.FinishedQuests.Contains(quest.Name); }
    // Takes a completed quest away and gives what follows it.
    void Complete(const QuestPointer& quest);

private:
    bool CanAdd(const QuestData& quest) const;
    bool TakesPlace(const QuestData& quest) const;
    bool IsCurrent(const QuestData& quest) const;
    void InitNextOf(std::string_view group);
    void InitQuest(const QuestData& quest);
    void TakeUp(const QuestPointer& quest);
    void FinishIfReached(const QuestPointer& quest);

    WorldQuests& _quests;
    IQuestStateContainer& _container;
    const Models _models;
    const Options _options;
};

} // namespace Purrfold
