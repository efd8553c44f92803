// What the player has reached in one season: its quests, the pass, and which rewards were claimed.
#pragma once

#include "data/catalogue/SeasonQuestLoader.h"
#include "state/entities/StateFactory.h"
#include "state/quests/QuestState.h"

namespace Purrfold {

// What a finished quest pays: everybody, owners of either pass, owners of the platinum pass.
enum class SeasonTrack { Free, Gold, Platinum };
constexpr SeasonTrack SeasonTracks[] = {SeasonTrack::Free, SeasonTrack::Gold, SeasonTrack::Platinum};
const RewardData* RewardOf(const SeasonQuestData& quest, SeasonTrack track);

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

    bool IsOpen(SeasonTrack track) const;
    bool IsClaimed(SeasonTrack track, const std::string& quest) const;
    bool CanClaim(SeasonTrack track, const std::string& quest) const;
    int CountUnclaimed() const;
    // Marks and owes it in one step. False: there is nothing to claim.
    bool Claim(SeasonTrack track, const std::string& quest);
    Signal<> ClaimedEvent;

    // Not while it runs, even when the player has lost the cat power for it.
    bool HasEnded() const;
    void ProceedRemove() override; // gives what was earned and never claimed
    bool IsOver = false;           // that was done, and reported
    // What it gave then, until the player has been told.
    StuffList SentHome;
    bool IsEndToTell = false;
    void TestRewards() { GiveUnclaimedRewards(); }

    template <class Archive> void Fields(Archive& a);

private:
    template <class Self> static auto& ClaimedOf(Self& self, SeasonTrack track) {
        return track == SeasonTrack::Free   ? self.FreeRewardClaimedQuests
               : track == SeasonTrack::Gold ? self.PaidRewardClaimedQuests
                                            : self.PlatinumRewardClaimedQuests;
    }
    const SeasonQuestData* FirstUnfinished() const;
    StuffList TakeReward(SeasonTrack track, const std::string& quest); // marks it; nothing when it can't be
    void GiveUnclaimedRewards();

    bool _subscribed = false;
    SeasonSubscriptionType _subscription = SeasonSubscriptionType::NONE;
    Connection _nextQuest;
};

} // namespace Purrfold
