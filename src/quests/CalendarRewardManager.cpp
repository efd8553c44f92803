/*
 * Gives the calendar's reward at most once a day. Init passes on to CheckCalendarReward only when
 * the daily quests are unlocked; the check sets a timer that calls Init again at midnight, so a
 * game left running gets the next day's reward too.
 */
#include "quests/CalendarRewardManager.h"

#include "board/rewards/WorldRewards.h"
#include "data/rewards/RewardLoader.h"
#include "data/settings/DailySettings.h"
#include "quests/DailyQuestManager.h"
#include "state/ServerDay.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

namespace Purrfold {

void CalendarRewardManager::Init() {
    if (Service<DailyQuestManager>().IsUnlocked()) CheckCalendarReward();
}

void CalendarRewardManager::CheckCalendarReward() {
    CalendarRewardState& saved = Player().CalendarReward;
    _isReady = true;
    _midnight = CallAt(NextMidnight(), [this] { Init(); });
    if (!IsBeforeToday(saved.LastRewardDate)) return;
    const auto& days = Service<ICalendarRewardSettingsProvider>().GetSettings();
    // With 7 days in the table, a saved 7 becomes 0 and the increment below makes it day 1.
    if (saved.LastRewardDayNumber >= int(days.size())) saved.LastRewardDayNumber = 0;
    // Taken before it is given: it is given once, whatever happens next.
    saved.LastRewardDate.unixMilliseconds = Now().unixMilliseconds;
    const auto today = days.find(++saved.LastRewardDayNumber);
    RewardList rewards;
    // A day missing from the table still uses up its date and number, with an empty list.
    if (today != days.end())
        for (const std::string& name : today->second.RewardIds)
            if (const RewardData* reward = RewardLoader::Instance().Get(name)) rewards.push_back(reward);
    WorldRewards::Instance().GiveAndForget(rewards, RewardSource::CALENDAR);
    received();
}

} // namespace Purrfold
