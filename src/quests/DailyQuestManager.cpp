/*
 * Keeps the day's set of quests running. GenerateQuests is the hub, reached from Initialize, from
 * the unlocking signal and from its own midnight call; it restores the saved set, or draws a new
 * one by weight from the settings whose conditions hold. Either set passes through Register, which
 * fills _today and hands it to WorldQuests with the player's saved state as container. _today has
 * the whole day's quests, completed ones too, while the saved list has just those still running,
 * and the getters rest on that difference.
 */
#include "quests/DailyQuestManager.h"

#include "data/settings/ConstantsProvider.h"
#include "data/settings/DailySettings.h"
#include "engine/time/Scheduler.h"
#include "framework/Signals.h"
#include "framework/observe/SignalBus.h"
#include "framework/scene/Choice.h"
#include "quests/WorldQuests.h"
#include "state/ServerDay.h"
#include "state/player/PlayerJState.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>

namespace Purrfold {

namespace {

constexpr std::string_view countsOthers = "dq_complete";

using Settings = std::vector<const DailyQuestSetting*>;

struct Amounts {
    int main, bonus;
};
// The two constants are taken together or not at all: 3 and 1 add up to 4 and pass, 5 and 1 add up
// to 6, which is logged and replaced by 4 and 1.
Amounts GetQuestAmounts() {
    constexpr int least = 3, most = 5;
    const ConstantsSettings& constants = Service<IConstantsProvider>().Get();
    const Amounts wanted{constants.DailyQuestsMainTypeCount, constants.DailyQuestsBonusTypeCount};
    const int total = wanted.main + wanted.bonus;
    if (total >= least && total <= most) return wanted;
    LogError("Daily Queest Count total must be less than or equal to 5 and more than or equal to 3, total: " +
             std::to_string(total));
    return {4, 1};
}

const std::vector<DailyQuestSetting*>& AllSettings() {
    return Service<IDailyQuestSettingsProvider>().GetSettings();
}

// Each at most once, those of greater weight more often.
void Draw(DailyQuestType type, int amount, Settings& chosen) {
    Settings candidates;
    for (const DailyQuestSetting* setting : AllSettings())
        if (setting->Type == type && Holds(setting->Conditions)) candidates.push_back(setting);
    // Each drawn setting leaves the candidates, so with too few of them the set is smaller than
    // asked.
    for (; amount > 0 && !candidates.empty(); --amount) {
        const auto* drawn =
            RandomElementByWeight(candidates, [](const auto* s) { return float(s->Priority); });
        const auto place = drawn ? drawn - candidates.data() : 0; // nothing weighs anything: the first
        chosen.push_back(candidates[std::size_t(place)]);
        candidates.erase(candidates.begin() + place);
    }
}

} // namespace

void DailyQuestManager::Initialize() {
    // An empty _today is what makes GenerateQuests restore from the saved state instead of going
    // on with the quests of the player before.
    _today.clear();
    // Of a player whose progress was replaced: this one may have to unlock the day's quests first.
    _midnight.Disconnect();
    _unlocking.Disconnect();
    if (IsUnlocked()) return GenerateQuests();
    _unlocking = Service<SignalBus>().Subscribe<CatPowerChangedSignal>([this](const auto&) {
        if (!IsUnlocked()) return;
        // The first signal that finds the quests unlocked ends the waiting, so later changes of
        // cat power don't generate again.
        _unlocking.Disconnect();
        GenerateQuests();
    });
}

bool DailyQuestManager::IsUnlocked() const {
    return Player().CatPower() >=
           Service<IConstantsProvider>().Get().DailyQuestsCalendarRewardsUnlockCatPower;
}

void DailyQuestManager::GenerateQuests() {
    DailyQuestState& saved = Player().DailyQuests;
    // This method runs again every midnight, but the finished quests must be counted by one
    // handler only.
    if (!_finishing.IsConnected())
        _finishing =
            WorldQuests::Instance().finished.Connect([this](const auto& quest) { CountFinished(quest); });
    // Also before a new set: what was earned and not yet paid is paid now.
    if (_today.empty()) Register(Restore(saved));
    if (IsBeforeToday(saved.LastDailyQuestDate)) BeginNewDay();
    // Still empty on a day already begun, for instance when the tables know none of the saved
    // names: a set is drawn without moving the date or the day number.
    if (_today.empty()) Register(ChooseQuests());

    _announcement = Service<Scheduler>().NextFrame(
        [] { Service<SignalBus>().TryFire(DailyQuestsGenerated{.NeedUpdate = true}); });
    // Each run books the next one, which keeps the days going while the game stays open.
    _midnight = CallAt(NextMidnight(), [this] { GenerateQuests(); });
}

// The day number rises before ChooseQuests, which may set it back to 1; the other way round a new
// cycle would begin at 2. The old set is removed from WorldQuests before the same state is
// registered with the new one.
void DailyQuestManager::BeginNewDay() {
    DailyQuestState& saved = Player().DailyQuests;
    saved.LastDailyQuestDate.unixMilliseconds = Now().unixMilliseconds;
    ++saved.LastQuestDayNumber;
    WorldQuests::Instance().Remove(saved);
    saved.ProceedRemove();
    Register(ChooseQuests());
}

void DailyQuestManager::Register(Settings settings) {
    // Sorting by name gives the same order whether the set was just drawn or restored, where
    // completed quests come first.
    std::ranges::sort(settings, {}, [](const auto* setting) { return LowerCase(setting->Name); });
    _today.clear();
    for (const DailyQuestSetting* setting : settings)
        _today.push_back(setting->QuestData);
    // The limit equals the size of the set, so all its quests can run at once. An empty set is not
    // registered: QuestsSM reads a limit of 0 as the general one.
    if (!_today.empty())
        WorldQuests::Instance().Register(Player().DailyQuests, _today,
                                         {.maxQuests = int(_today.size()), .container = "DailyQuestState"});
}

// Those that the tables no longer have are left out.
DailyQuestManager::Settings DailyQuestManager::Restore(const DailyQuestState& saved) {
    Settings settings;
    const auto add = [&](const std::string& name) {
        if (const auto* setting = Service<IDailyQuestSettingsProvider>().GetSetting(name))
            settings.push_back(setting);
    };
    // Completed quests are restored too, or GetFinishedQuestsCount would forget them after a
    // restart.
    for (const auto& [name, isFinished] : saved.FinishedQuests)
        add(name);
    for (const QuestPointer& quest : saved.Quests)
        add(quest->Name);
    return settings;
}

DailyQuestManager::Settings DailyQuestManager::ChooseQuests() {
    const Amounts amounts = GetQuestAmounts();
    const bool isCycleOver =
        std::ranges::none_of(AllSettings(), [](const auto* setting) { return Holds(setting->Conditions); });
    // Has to come before the draws, because Draw tests the conditions afresh.
    if (isCycleOver) Player().DailyQuests.LastQuestDayNumber = 1;
    Settings chosen;
    Draw(DailyQuestType::MAIN, amounts.main, chosen);
    Draw(DailyQuestType::BONUS, amounts.bonus, chosen);
    return chosen;
}

// The quest that asks to finish others is none of them.
void DailyQuestManager::CountFinished(const QuestPointer& quest) {
    // The first aim stands for the whole quest, so a daily quest needs at least one.
    if (quest->Proto->Source == QuestSource::DAILY && quest->Aims.front()->TypeCode != countsOthers)
        WorldQuests::Instance().ProgressAim(countsOthers);
}

QuestPointer DailyQuestManager::GetQuestState(const QuestData& quest) const {
    // Compared by address: the quest has to be one from GetCurrentQuests, not a copy.
    for (const QuestPointer& state : Player().DailyQuests.Quests)
        if (state->Proto == &quest) return state;
    return nullptr;
}

int DailyQuestManager::GetFinishedQuestsCount() const {
    // Five quests in the set and two still in the state make three. One whose aims are reached but
    // which is not yet claimed still counts as running.
    return int(_today.size()) - int(Player().DailyQuests.Quests.size());
}

} // namespace Purrfold
