// What the player has reached in one season: its quests, the pass, and which rewards were claimed.
#pragma once

#include "data/catalogue/SeasonQuestLoader.h"
#include "state/entities/StateFactory.h"
#include "state/quests/QuestState.h"

namespace Purrfold {

class SeasonState final : public IStateRemoveable,
                          public IQuestStateContainer,
                          public std::enable_shared_from_this<SeasonState> {
public:
    SeasonState() = default;                // to be read
    explicit SeasonState(std::string name); // begins now

    std::string Name;
    std::int64_t CreateTime = 0; // server seconds
    bool AnnounceShown = false;  // the player went on from the announcement to the season
    // Quests whose reward was claimed. Gold ones count as such with either pass.
    std::vector<std::string> FreeRewardClaimedQuests, PaidRewardClaimedQuests, PlatinumRewardClaimedQuests;

    const SeasonData* Proto() const;

    bool Subscribed() const { return _subscribed; }
    SeasonSubscriptionType SeasonSubsType() const { return _subscription; }
    void ChangeSubscription(bool subscribed, SeasonSubscriptionType type);
    void SetUserLoggingProperty() const;
    Signal<SeasonSubscriptionType> SubscribedEvent;

    bool IsNext(const SeasonQuestData& quest) const;
    const SeasonQuestData* GetNext(); // when its day is still to come, the quests are looked at again then

    // Not while it runs, even when the player has lost the cat power for it.
    bool CanBeRemoved() const;
    void ProceedRemove() override; // gives what was earned and never claimed
    void TestRewards() { GiveUnclaimedRewards(); }

    template <class Archive> void Fields(Archive& a);

private:
    const SeasonQuestData* FirstUnfinished() const;
    StuffList UnclaimedRewards() const;
    void GiveUnclaimedRewards();

    bool _subscribed = false;
    SeasonSubscriptionType _subscription = SeasonSubscriptionType::NONE;
    Connection _nextQuest;
};

} // namespace Purrfold
