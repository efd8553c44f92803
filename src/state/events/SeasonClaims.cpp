/*
 * Decides which rewards of finished season quests the player may take, and takes them. A reward
 * can be claimed when its quest is finished, its track is open under the present pass and the
 * quest's name is not yet in that track's claimed list. TakeReward marks and compiles; Claim adds
 * the debt and the event on top.
 */
#include "data/rewards/RewardCompiler.h"
#include "state/debts/Debts.h"
#include "state/events/SeasonState.h"

namespace Purrfold {

const RewardData* RewardOf(const SeasonQuestData& quest, SeasonTrack track) {
    switch (track) {
    case SeasonTrack::Gold:
        return quest.GoldReward;
    case SeasonTrack::Platinum:
        return quest.PlatinumReward;
    case SeasonTrack::Free:
        break;
    }
    return quest.FreeReward;
}

bool SeasonState::IsOpen(SeasonTrack track) const {
    if (track == SeasonTrack::Free) return true;
    // Either pass opens the gold track and only platinum opens the platinum one; the type alone
    // opens nothing while _subscribed is false.
    return _subscribed && (track == SeasonTrack::Gold ? _subscription != SeasonSubscriptionType::NONE
                                                      : _subscription == SeasonSubscriptionType::PLATINUM);
}

bool SeasonState::IsClaimed(SeasonTrack track, const std::string& quest) const {
    const auto& claimed = ClaimedOf(*this, track);
    return std::ranges::find(claimed, quest) != claimed.end();
}

bool SeasonState::CanClaim(SeasonTrack track, const std::string& quest) const {
    return FinishedQuests.Contains(quest) && IsOpen(track) && !IsClaimed(track, quest);
}

// Counts tracks, not quests: with a gold pass, a finished quest of which nothing was claimed adds
// two.
int SeasonState::CountUnclaimed() const {
    int count = 0;
    for (const auto& [quest, _] : FinishedQuests)
        for (const SeasonTrack track : SeasonTracks)
            count += CanClaim(track, quest);
    return count;
}

StuffList SeasonState::TakeReward(SeasonTrack track, const std::string& quest) {
    const SeasonQuestData* data = SeasonQuestLoader::Instance().Get(quest);
    if (!data || !CanClaim(track, quest)) return {};
    // Marked before the goods are compiled, so a second call for the same track gets an empty
    // list.
    ClaimedOf(*this, track).push_back(quest);
    return RewardCompiler::CompileRewardStuff(*RewardOf(*data, track));
}

bool SeasonState::Claim(SeasonTrack track, const std::string& quest) {
    if (!CanClaim(track, quest)) return false;
    Owe(TakeReward(track, quest), RewardSource::QUEST);
    ClaimedEvent();
    return true;
}

} // namespace Purrfold
