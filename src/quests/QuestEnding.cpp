/*
 * Takes a quest from its reached aims, or from a paid skip, to its completion. FinishAndPay marks
 * and announces the end, Complete does the bookkeeping, and GiveReward is called by either,
 * depending on RewardGiveMoment. These are coroutines that can be suspended while a reward is
 * given, so the marks against a second run lie on the quest itself: RewardCharged, IsPaying and
 * IsCompleted. Resume picks up a quest that was already finished when its container was loaded.
 */
#include "quests/QuestEnding.h"

#include "board/rewards/StuffGivers.h"
#include "board/rewards/WorldRewards.h"
#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/LevelData.h"
#include "data/catalogue/SeasonsLoader.h"
#include "data/rewards/RewardCompiler.h"
#include "level/LevelFinish.h"
#include "quests/QuestTimes.h"
#include "quests/WorldQuests.h"
#include "state/Clock.h"
#include "state/board/LevelJState.h"
#include "state/debts/Debts.h"
#include "state/events/SeasonStateList.h"
#include "state/money/Sale.h"
#include "state/outside/Location.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"
#include "state/settings/SettingsPreset.h"

namespace Purrfold::QuestEnding {

namespace {

// Without a board there is no time to run out, so quests elsewhere are not held up by this.
bool IsTimeOver() {
    const LevelJState* board = Service<Location>().LevelState;
    return board && board->Timeout() == -1;
}

bool IsOwed(const QuestState& quest) {
    return !quest.RewardCharged && quest.RewardGiveMoment != RewardGiveMoment::NEVER;
}

// What cannot be given here is from then on owed by the camp, and delivered when that works.
Task<> GiveReward(QuestPointer quest) {
    // A second call during the payment returns at once, without waiting for the first.
    if (!IsOwed(*quest) || quest->IsPaying) co_return;
    quest->IsPaying = true;
    RewardOptions options;
    options.Range = 100;
    options.UseInstantiationEffect = true;
    StuffList left;
    for (const RewardData* reward : quest->Proto->Rewards) {
        const auto result = co_await WorldRewards::Instance().Give(*reward, RewardSource::QUEST, {}, options);
        // An impossible reward is passed over like a given one. Any other result turns the whole
        // reward into stuff that is owed.
        if (result == RewardCheckResult::SUCCESS || result == RewardCheckResult::IMPOSSIBLE) continue;
        for (const StuffPointer& stuff : RewardCompiler::CompileRewardStuff(*reward, options))
            left.push_back(stuff);
    }
    Owe(left, RewardSource::QUEST, options);
    // Set only after everything is given or owed. A payment cut off before this leaves the quest
    // unpaid, which is what Resume looks for.
    quest->RewardCharged = true;
    quest->IsPaying = false;
}

std::string LevelName() {
    return Service<Location>().Level();
}

void ReportSeasonQuest(const QuestState& quest, const MoneyList& spent, std::int64_t seconds) {
    const SeasonQuestData* data = SeasonQuestLoader::Instance().Get(quest.Name);
    const auto* season = Player().SeasonStates->Find(
        [&](const auto& state) { return data && data->Season->Name == state->Name; });
    // Without data for the quest the search matches no season, and nothing is reported.
    if (!season) return;
    auto& log = Service<IGameLogging>();
    log.SeasonQuestCompleted(LevelName(), **season, quest.Name, spent, seconds);
    if (!spent.empty()) log.BalanceSpend(BalanceText(spent), "quest_season_skip");
}

// A season's quest is reported as such wherever the player is. For others the place decides, and
// in an event nothing is logged. Only the season's and the camp's reports tell what was spent and
// how long it took.
void Report(const QuestState& quest, const MoneyList& spent, std::int64_t seconds) {
    if (quest.Proto->Source == QuestSource::SEASON) return ReportSeasonQuest(quest, spent, seconds);
    auto& log = Service<IGameLogging>();
    const auto& location = Service<Location>();
    if (location.IsCamp()) {
        log.QuestCompleted(LevelName(), quest.Name, quest.Proto->Source == QuestSource::DAILY, spent,
                           seconds);
        if (!spent.empty()) log.BalanceSpend(BalanceText(spent), "quest_camp_skip");
    } else if (location.IsNursery()) {
        log.OnAnyEvent("QUEST_NURSERY", {{"quest_id", quest.Name}});
    } else if (!location.IsEvent()) {
        log.OnAnyEvent("QUEST_LEVEL", {{"quest_id", quest.Name}, {"level_id", LevelName()}});
    }
}

// Rewards are matched by name with those chosen; the result goes to FinishLevel when a main quest
// is completed.
StuffList ChosenStuff(const QuestState& quest) {
    StuffList chosen;
    for (const RewardData* reward : quest.Proto->Rewards)
        if (std::ranges::find(quest.ChosenRewards, reward->Name) != quest.ChosenRewards.end())
            chosen.insert(chosen.end(), reward->Stuff.begin(), reward->Stuff.end());
    return chosen;
}

Task<bool> Complete(QuestPointer quest, MoneyList spent) {
    // A claim made while the reward is still being given is refused here, as is one after the
    // board's time is over.
    if (quest->Status != QuestStatus::FINISHED || quest->IsCompleted || quest->IsPaying || IsTimeOver())
        co_return false;
    co_await GiveReward(quest);
    // Tests and marks in one step after the wait, so that everything below happens once for a
    // quest.
    if (std::exchange(quest->IsCompleted, true)) co_return false;
    // Taking the duration also forgets the start, so it is read once and handed to both users.
    const std::int64_t seconds = Service<QuestTimes>().TakeDuration(quest->Name);
    auto& quests = WorldQuests::Instance();
    quests.TakeCompleted(quest, spent, seconds);
    if (!quest->Proto->IsHidden) quests.ProgressAim("quests_complete", {quest->Proto->Source});
    Report(*quest, spent, seconds);
    if (quest->Name == ConstantsLoader::Instance().Get().PlayEnableQuest) Player().IsPlayEnabled = true;
    // Comes last, when the quest is already paid, taken off and reported.
    if (quest->Proto->IsMain && !Service<Location>().IsEvent()) FinishLevel(ChosenStuff(*quest));
    co_return true;
}

Task<> FinishAndPay(QuestPointer quest, MoneyList spent) {
    LogInfo("Quest " + quest->Name + ", status: FINISHED");
    quest->Status = QuestStatus::FINISHED;
    // Payment comes before the counter and the signal. An unpaid quest of this kind has therefore
    // not been counted yet, and Resume can run the whole of Finish again.
    if (quest->RewardGiveMoment == RewardGiveMoment::FINISH) co_await GiveReward(quest);
    Player().Counters.Increment(quest->Name);
    WorldQuests::Instance().finished(quest);
    // Other quests stay FINISHED until Claim or SkipQuest completes them.
    if (quest->Proto->IsAutoComplete) co_await Complete(quest, std::move(spent));
}

Task<> CompleteByItself(QuestPointer quest) {
    co_await Complete(std::move(quest), {});
}

} // namespace

void Finish(const QuestPointer& quest) {
    Spawn(FinishAndPay(quest, {})).Release();
}

// Three cases: a payment at the finish that was cut off starts over; a quest that completes by
// itself goes on to Complete; one that waits for the player's claim is left alone.
void Resume(const QuestPointer& quest) {
    const bool wasCutOff = quest->RewardGiveMoment == RewardGiveMoment::FINISH && IsOwed(*quest);
    if (wasCutOff) return Finish(quest);
    if (quest->Proto->IsAutoComplete) Spawn(CompleteByItself(quest)).Release();
}

Task<bool> Claim(QuestPointer quest) {
    return Complete(std::move(quest), {});
}

ServerTime SkipsUntil(const QuestState& quest) {
    const bool isOfSeason = quest.Proto->Source == QuestSource::SEASON;
    const SeasonQuestData* data = isOfSeason ? SeasonQuestLoader::Instance().Get(quest.Name) : nullptr;
    return data ? data->Season->EndDate : ServerTime::Never();
}

bool IsTooLateToSkip(const QuestState& quest) {
    const LevelJState* board = Service<Location>().LevelState;
    const bool isWon = board && board->IsFinished; // what the quest would give is not brought home any more
    // The end date itself is already too late. Quests outside a season get Never from SkipsUntil,
    // so the date doesn't stop them.
    return isWon || IsTimeOver() || SkipsUntil(quest) <= Now();
}

Task<Skip> SkipQuest(QuestPointer quest) {
    const MoneyList& price = quest->Proto->SkipCost;
    if (quest->Status != QuestStatus::ACTIVE || IsTooLateToSkip(*quest)) co_return Skip::TooLate;
    if (!quest->Proto->CanSkip()) co_return Skip::NotForSale;
    if (!SettingsPreset::GameSettings().purchases) co_return Skip::SpendingIsOff;
    // The sale gets the change of status along with the price. FinishIfReached lets only ACTIVE
    // quests through, so aims reached later can't finish a paid quest again.
    const auto finish = [&] {
        quest->Status = QuestStatus::FINISHED;
        return true;
    };
    // Reported with the quest, once that is complete.
    if (Sell({FixPrice(price), "", finish}) != SaleAnswer::Sold) co_return Skip::NotEnoughMoney;
    co_await FinishAndPay(quest, price);
    // Skipping needs no separate claim. If the quest completes by itself, FinishAndPay has done
    // this already and the call returns false without effect.
    co_await Complete(quest, price);
    co_return Skip::Skipped;
}

} // namespace Purrfold::QuestEnding
