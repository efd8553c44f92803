// Reports of what is played: levels, quests, events, seasons.
#include "data/catalogue/CatData.h"
#include "data/catalogue/ItemData.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/SeasonQuestLoader.h"
#include "data/catalogue/SpeedLevelLoader.h"
#include "data/formats/CatalogueLookups.h"
#include "state/board/LevelJState.h"
#include "state/events/SeasonState.h"
#include "state/outside/Location.h"
#include "state/outside/Reporting.h"
#include "state/player/PlayerJState.h"
#include "state/reports/CountsText.h"
#include "state/save/PlayerPersistence.h"

#include <algorithm>
#include <charconv>

namespace Purrfold {

namespace {

// The aims of the board's main quests: what they ask for, and how far they are.
void AddTargets(LogValues& values) {
    // The three texts are parallel lists joined by ":", and the same position in each belongs to
    // the same aim. Two aims, yarn with 1 of 3 and milk with 2 of 2, give "yarn:milk", "3:2" and
    // "1:2". An aim must therefore go through add, which extends all three together.
    std::string types, goals, progress;
    const auto add = [&](const QuestAim& aim, int count) {
        // The joint is chosen once, before types grows. Asked again after the next line, types
        // would no longer be empty, and the first goal and progress would start with a stray ":".
        const char* joint = types.empty() ? "" : ":";
        types += joint + aim.Name;
        goals += joint + std::to_string(aim.Count);
        progress += joint + std::to_string(count);
    };
    // Away from a level there is no board, so nothing is added and the three texts stay empty.
    if (const LevelJState* board = Service<Location>().LevelState) {
        // The board keeps finished quests by name, so their aims have to be looked up among the
        // quests of the current level. A name that the lookup does not find is passed over.
        const QuestMap known = QuestLoader::LoadLevelQuests(Service<Location>().Level());
        // A finished quest has no running count to read here, so its goal also serves as its
        // progress: an aim of 5 is reported as 5 of 5. Finished quests come before the active ones
        // in the lists.
        for (const auto& [name, _] : board->FinishedQuests)
            if (const QuestData* quest = known.Find(name); quest && quest->IsMain)
                for (const auto& aim : quest->Aims)
                    add(*aim, aim->Count);
        // Quests still on the board hold their own aims, where Count is the progress so far and
        // the aim's Proto holds the name and the goal. A quest or an aim without a Proto has no
        // goal to report and is left out.
        for (const auto& quest : board->Quests)
            if (quest->Proto && quest->Proto->IsMain)
                for (const auto& aim : quest->Aims)
                    if (aim->Proto) add(*aim->Proto, aim->Count);
    }
    // The keys are set even when the lists are empty, so each report that calls AddTargets carries
    // all three.
    values["target_type"] = types;
    values["target_value"] = goals;
    values["target_progress"] = progress;
}

// A status without a case of its own is reported as "exit". A status added to the enum later will
// also read "exit" until it gets a case here.
const char* ResultOf(LevelProgressStatus status) {
    switch (status) {
    case LevelProgressStatus::FINISHED:
        return "complete";
    case LevelProgressStatus::FAILED:
        return "fail";
    case LevelProgressStatus::RESTART:
        return "restart";
    default:
        return "exit";
    }
}

// The enum value is used directly as an index, so the names must stay in the order of
// DlgQuestExitType and the value must lie between 0 and 4. A new exit type needs its name added at
// the matching place.
const char* ReportedName(DlgQuestExitType exit) {
    constexpr const char* names[] = {"Complete", "Skip", "Close", "Outside", "Unknown"};
    return names[int(exit)];
}

// Indexed by the enum value in the same way, here from 0 to 2. The overload is picked by the
// enum's type, so a caller writes ReportedName for quest exits and season passes alike.
const char* ReportedName(SeasonSubscriptionType type) {
    constexpr const char* names[] = {"none", "gold", "platinum"};
    return names[int(type)];
}

// Items are searched before cats, so a name found in both catalogues is reported with its item
// type. A name found in neither gives an empty text, not an error.
std::string TypeOf(std::string_view name) {
    if (const auto* item = FindItem(name)) return item->GetTypeName();
    const auto* cat = FindCat(name);
    return cat ? cat->GetTypeName() : "";
}

// "level_12" is 12, a place without a number -1.
int LevelNumber() {
    // Digits are collected from the whole name and joined, wherever they stand, so the letters and
    // the underscore of "level_12" drop out and "12" remains.
    std::string digits;
    std::ranges::copy_if(Service<Location>().Level(), std::back_inserter(digits),
                         [](char letter) { return letter >= '0' && letter <= '9'; });
    // The -1 is the answer for a name without digits: from_chars finds nothing to read there and
    // leaves number as it was. The same holds for a number too large for an int.
    int number = -1;
    std::from_chars(digits.data(), digits.data() + digits.size(), number);
    return number;
}

// Builds the fields shared by the daily, event and season quest reports, and the callers then add
// their own keys. What decides the result is whether the cost list is empty, not the amount: a
// non-empty list means "skipped" even if GetGemsCost finds no gems in it.
LogValues CompletedQuest(std::string_view level, std::string_view quest, const char* type,
                         const MoneyList& spent, std::int64_t seconds) {
    return {{"level_name", level},        {"quest_type", type},
            {"quest_id", quest},          {"result", spent.empty() ? "complete" : "skipped"},
            {"gems", GetGemsCost(spent)}, {"step_time", seconds}};
}

} // namespace

// ---- Levels

void IGameLogging::OnLevelStarted(std::string_view levelName, const LevelProgressState* progress, int power,
                                  int spentPower) {
    // The progress may be null, and the level is then reported as never played and as no speed
    // level.
    const int plays = progress ? progress->Count() : 0;
    // The lookup takes the play count along with the name, so one level can be a speed level on
    // one play and an ordinary one on another.
    const bool isSpeedLevel = progress && SpeedLevelLoader::Instance().Get(progress->Name, plays);
    // The stage counts from one while plays counts from zero: with 2 earlier plays of a speed
    // level, the stage is 3 and try_total_count is 2. Stage 0 marks an ordinary level.
    OnAnyEvent("[level]started", {{"level_name", levelName},
                                  {"is_speed_level", isSpeedLevel},
                                  {"stage", isSpeedLevel ? plays + 1 : 0},
                                  {"power_onstart", power},
                                  {"power_spent", spentPower},
                                  {"try_total_count", plays}});
}

void IGameLogging::LevelFinish(const LevelProgressState& level, bool isSpeedLevel, int time, int points) {
    // Steps that merged nothing are found by subtraction: 30 steps with 22 merges leave 8 empty
    // ones, and max keeps the number from falling below zero. The time is sent as step_time for
    // both kinds of level, but as speed_level_time only for a speed level, where an ordinary one
    // sends 0.
    LogValues values{{"level_id", level.Name},
                     {"speed_level_time", isSpeedLevel ? time : 0},
                     {"points_recieved", points},
                     {"stage", 0},
                     {"failed", level.Status == LevelProgressStatus::FAILED},
                     {"result", ResultOf(level.Status)},
                     {"is_speed_level", isSpeedLevel},
                     {"step_time", time},
                     {"all_steps", level.Run.AllStepsCount},
                     {"empty_steps", std::max(0, level.Run.AllStepsCount - level.Run.MergeStepsCount)},
                     {"use_cat", CountsText(level.Run.Cats)},
                     {"nocat_num", level.Run.NoCatErrorNum},
                     {"no_more_moves", level.Run.NoSpaseErrorNum},
                     {"merge_items", CountsText(level.Run.Merge)},
                     {"create_items", CountsText(level.Run.Create)},
                     {"tap_items", CountsText(level.Run.Tap)}};
    // Unlike step_time, this key is left out altogether when no time was measured.
    if (time > 0) values["speed_timer"] = time;
    // The targets come from the board that Location holds at this moment, not from the level
    // passed in. The report has to be made while the finished level's board is still in place, or
    // the target lists come out empty or belong to another board.
    AddTargets(values);
    OnAnyEvent("[level]ended", values);
}

void IGameLogging::DlgLevelStart(const DlgLevelStartReport& report) {
    // The exit type is the index into these names, so their order must follow the enum and the
    // value must lie between 0 and 3.
    constexpr const char* exits[] = {"Play", "Replay", "Close", "Unknown"};
    OnAnyEvent("dlg_level_start", {{"exit", exits[int(report.exitType)]},
                                   {"step_time", report.stepTime},
                                   {"level_id", report.levelId},
                                   {"power_spent", report.powerSpent},
                                   {"power_onstart", report.power}});
}

void IGameLogging::OnTimeBought(const LevelProgressState& level, int gemsSpent) {
    // Here it is enough that the level's name has some speed entries, whereas OnLevelStarted asks
    // for the entry of one particular play. With Count() at 1, the stage sent is 2.
    const bool isSpeedLevel = !SpeedLevelLoader::Instance().GetAll(level.Name).empty();
    OnAnyEvent("[level]time_bought", {{"level_id", Service<Location>().Level()},
                                      {"gems_spent", gemsSpent},
                                      {"stage", isSpeedLevel ? level.Count() + 1 : 0}});
}
void IGameLogging::OnDoubleCatBought(int gemsSpent) {
    OnAnyEvent("[level]double_cat_bought", {{"gems_spent", gemsSpent}});
}

void IGameLogging::OnLevelRewardTaken(std::string_view name, const MoneyList& cost) {
    // The level number is that of the place the player is in when the reward is taken, and -1 if
    // that place has no number in its name.
    LogValues values{{"item_id", name}, {"item_type", TypeOf(name)}, {"level_id", LevelNumber()}};
    // A reward that cost no gems carries no gems_spent key, so a reader must take a missing key as
    // zero.
    if (const int gems = GetGemsCost(cost); gems > 0) values["gems_spent"] = gems;
    OnAnyEvent("[rewards]level_reward_taken", values);
}

void IGameLogging::OnNewItemLearned(std::string_view name, bool isCat) {
    // Only the catalogue that isCat points to is searched, so at most one of item and cat is set.
    // If the name is not found there, both are null and the level goes out as 0.
    const ItemData* item = isCat ? nullptr : FindItem(name);
    const CatData* cat = isCat ? FindCat(name) : nullptr;
    OnAnyEvent("[encyclopedia]new_item_got", {{"item_id", name},
                                              {"level_id", item  ? item->Level
                                                           : cat ? cat->Level
                                                                 : 0},
                                              {"item_type", TypeOf(name)}});
}

void IGameLogging::CloudsUnlocked(int region, const CloudRegion& cloud) {
    // The cloud may have no preset. The preset's number is still reported then, with an empty
    // gold_cloud_name beside it.
    const PresetData* preset = cloud.Preset();
    OnAnyEvent("[camp]clouds_unlocked", {{"region_index", region},
                                         {"power", cloud.Power},
                                         {"preset", cloud.PresetID},
                                         {"gold_cloud_name", preset ? preset->StoreID : ""}});
}

void IGameLogging::OnCampPetAlarm(std::string_view cat, std::string_view nick) {
    OnAnyEvent("[camp]pet_alarm", {{"name", cat}, {"nick", nick}});
}

void IGameLogging::OnItemUpgraded(std::string_view item, const MoneyList& cost) {
    LogValues values{{"item_id", item}};
    if (const int gems = GetGemsCost(cost); gems > 0) values["gems_spent"] = gems;
    OnAnyEvent("[upgrade]item_upgraded", values);
}

void IGameLogging::OnSpecialChestClicked(std::string_view chest) {
    OnAnyEvent("[item]bank_special_chest", {{"textID", chest}});
}
void IGameLogging::OnChestUnlocked(std::string_view chest, const MoneyList& cost) {
    // Here the check guards the whole event, not just one key: a chest unlocked without gems is
    // not reported at all, unlike the upgrade above, which is reported without its gems_spent.
    if (const int gems = GetGemsCost(cost); gems > 0)
        OnAnyEvent("[chest]unlocked", {{"textID", chest}, {"gems_spent", gems}});
}
void IGameLogging::OnGemsReceived(std::string_view item, int gems) {
    OnAnyEvent("[rewards]gems_recived", {{"item_id", item}, {"moneyGEMS_recieved", gems}});
}
void IGameLogging::OnGetReward(std::string_view reward) {
    OnAnyEvent("[rewards] rewards", {{"id", reward}});
}
void IGameLogging::OnChoiceChestOpen(std::string_view chest) {
    OnAnyEvent("[choice_chest] chest open", {{"item_id", chest}});
}
void IGameLogging::OnChoiceChestCollected(std::vector<std::string> chosen, std::vector<std::string> offered,
                                          int rerolls, int gemsSpent) {
    // Both lists are taken by value so that they can be moved into the report instead of being
    // copied again. They are empty or unspecified after this call and must not be read below it.
    OnAnyEvent("[choice_chest] reward_choice", {{"item_id", std::move(chosen)},
                                                {"total_rerolled", rerolls},
                                                {"gems_spent", gemsSpent},
                                                {"preview_item_id", std::move(offered)}});
}

// ---- Helpers

namespace {
// Fields common to the start and stop reports. The carrots are read from the player at the moment
// of the call, so a start and its stop show the balance at each end of the run, including whatever
// else changed it in between.
LogValues Helper(std::string_view type, int coveredLand) {
    return {{"automerger_type", type},
            {"carrots_count", Player().Money->GetMoneyValue(MoneyName::CARROTS)},
            {"camp_land_covered_with_items", coveredLand}};
}
} // namespace

void IGameLogging::OnNewAutomergerLearned(std::string_view type, int catPower, int gemsSpent) {
    OnAnyEvent("[auto_merger] unloked",
               {{"automerger_type", type}, {"cat_power_version_1", catPower}, {"gems_spent", gemsSpent}});
}
void IGameLogging::OnAutomergerStarted(std::string_view type, int coveredLand) {
    OnAnyEvent("[auto_merger] start", Helper(type, coveredLand));
}
void IGameLogging::OnAutomergerStopped(std::string_view type, int coveredLand, int resourceSpent,
                                       std::string_view why) {
    // Begins with the same fields as the start report, so the two can be compared key by key, and
    // then adds what only a stop knows.
    LogValues values = Helper(type, coveredLand);
    values["automerge_resource_spent"] = resourceSpent;
    values["stop_type"] = why;
    OnAnyEvent("[auto_merger] stop", values);
}
void IGameLogging::OnAutomergerUpgraded(std::string_view type, int level) {
    OnAnyEvent("[auto_merger] levelup", {{"automerger_type", type}, {"level", level}});
}

// ---- Quests

void IGameLogging::QuestGet(std::string_view aimCode, std::string_view quest) {
    OnAnyEvent("quest_get", {{"entity_type", aimCode}, {"quest_id", quest}});
}

void IGameLogging::QuestCompleted(std::string_view level, std::string_view quest, bool isDaily,
                                  const MoneyList& spent, std::int64_t seconds) {
    // A skipped quest shows its price twice: with 20 gems spent, both gems and gems_spent are 20,
    // the result is "skipped" and quest_skipped is true. Finished without a cost, it has no
    // gems_spent, but gems is still there.
    LogValues values = CompletedQuest(level, quest, isDaily ? "daily" : "default", spent, seconds);
    values["quest_skipped"] = !spent.empty();
    if (const int gems = GetGemsCost(spent); gems > 0) values["gems_spent"] = gems;
    OnAnyEvent("[camp]quest_completed", values);
}

void IGameLogging::EventQuestCompleted(std::string_view level, std::string_view event, std::string_view quest,
                                       int specialQuestProgress, const MoneyList& spent,
                                       std::int64_t seconds) {
    // Ordinary and special event quests share the quest type "event", so a reader tells them apart
    // by the name of the report and by special_quest_progress, which only this one sends.
    LogValues values = CompletedQuest(level, quest, "event", spent, seconds);
    values["event_name"] = event;
    values["special_quest_progress"] = specialQuestProgress;
    OnAnyEvent("[event] quest_completed", values);
}

void IGameLogging::EventSpecialQuestCompleted(std::string_view level, std::string_view event,
                                              std::string_view quest, std::int64_t seconds) {
    // The empty cost list makes the result "complete" in each of these reports, as this method has
    // no way to be told of a skip.
    LogValues values = CompletedQuest(level, quest, "event", {}, seconds);
    values["event_name"] = event;
    OnAnyEvent("[event] special_quest_completed", values);
}

void IGameLogging::SeasonQuestCompleted(std::string_view level, const SeasonState& season,
                                        std::string_view quest, const MoneyList& spent,
                                        std::int64_t seconds) {
    LogValues values = CompletedQuest(level, quest, "season", spent, seconds);
    values["season_name"] = season.Name;
    // The number of finished quests is read as it stands now. The quest being reported is counted
    // only if the caller has already added it to the season.
    values["total_season_counter"] = season.FinishedQuests.Size();
    OnAnyEvent("[season] quest_completed", values);
}

void IGameLogging::DlgQuestActive(std::string_view quest, DlgQuestExitType exit, int seconds) {
    OnAnyEvent("dlg_quest_active",
               {{"quest_id", quest}, {"exit", ReportedName(exit)}, {"step_time", seconds}});
}
void IGameLogging::DlgQuestComplete(std::string_view quest, DlgQuestExitType exit, int seconds) {
    OnAnyEvent("dlg_quest_complete",
               {{"quest_id", quest}, {"exit", ReportedName(exit)}, {"step_time", seconds}});
}

// ---- Events

namespace {
// Used for event and season windows alike, which is why the key is the plain "name". The window
// text is fixed by each caller, while cat power and stars are read from the player as the report
// is made, not when the window was opened.
LogValues Tournament(const TournamentReport& report, const char* window) {
    const PlayerJState& player = Player();
    return {{"name", report.name},
            {"type", window},
            {"cat_power", player.CatPower()},
            {"stars_count", player.StarCount()},
            {"open_type", report.openType},
            {"exit", report.exit},
            {"step_time", report.seconds}};
}
} // namespace

void IGameLogging::OnEventStart(std::string_view name, std::int64_t secondsToEnd) {
    OnAnyEvent("[event] event_start", {{"event_name", name}, {"time_to_event_end", secondsToEnd}});
}
void IGameLogging::OnEventZoneUnlocked(std::string_view name, int zone) {
    OnAnyEvent("[event] zone_unlocked", {{"event_name", name}, {"zone_number", zone}});
}
void IGameLogging::OnEventEnd(std::string_view name, int questCounter, int openedKeyAreas) {
    OnAnyEvent("[event] event_end", {{"event_name", name},
                                     {"special_quest_progress", questCounter},
                                     {"zone_total_unlocked", openedKeyAreas}});
}
void IGameLogging::OnEventRewardRecieved(std::string_view name, int index, std::int64_t progress,
                                         std::int64_t secondsToEnd) {
    OnAnyEvent("[event] reward_recieved", {{"event_name", name},
                                           {"reward_number", index},
                                           {"currency_value", progress},
                                           {"time_to_event_end", secondsToEnd}});
}
void IGameLogging::OnEventDoubleRewards(std::string_view name, int gemsSpent, int spins) {
    OnAnyEvent("[event] double_rewards",
               {{"event_name", name}, {"gems_spent_sum", gemsSpent}, {"spins_count", spins}});
}
void IGameLogging::OnEventDoubleRewardsWindow(std::string_view name) {
    OnAnyEvent("[event] window_double_rewards", {{"event_name", name}});
}
void IGameLogging::OnEventFinishWindow(std::string_view name) {
    OnAnyEvent("[event] window_finish", {{"event_name", name}});
}
void IGameLogging::OnEventPremiumItemPurchase(std::string_view name, std::string_view item, int gemsSpent,
                                              bool isFree) {
    // The price and isFree are sent side by side as the caller gives them, and neither is worked
    // out from the other.
    OnAnyEvent("[event] premium_item",
               {{"event_name", name}, {"textid", item}, {"gems_spent", gemsSpent}, {"is_free", isFree}});
}
void IGameLogging::OnUpcomingEventWindow(const TournamentReport& report) {
    OnAnyEvent("[event] window_coming_soon", Tournament(report, "EventAnnounceWindow"));
}
void IGameLogging::OnEventProgressWindow(const TournamentReport& report) {
    OnAnyEvent("[event] window_progress", Tournament(report, "EventBattlePassWindow"));
}
void IGameLogging::OnLostItemWindowOpened(std::string_view event, std::string_view item, int gems) {
    // The price shown goes out as gems_price, while OnLostItemBought sends gems_spent, so adding
    // up gems_spent counts purchases and not mere views.
    OnAnyEvent("[event] lost_item_window", {{"event_name", event}, {"item_id", item}, {"gems_price", gems}});
}
void IGameLogging::OnLostItemBought(std::string_view event, std::string_view item, int gems) {
    OnAnyEvent("[event] lost_item_bought", {{"event_name", event}, {"item_id", item}, {"gems_spent", gems}});
}

// ---- Seasons

void IGameLogging::OnSeasonAnnouncedWindow(const TournamentReport& report) {
    OnAnyEvent("[season] window_season_started", Tournament(report, "SeasonIntroWindow"));
}
void IGameLogging::OnSeasonWindow(const TournamentReport& report) {
    OnAnyEvent("[season] window_progress", Tournament(report, "SeasonWindow"));
}
void IGameLogging::OnSeasonBuyWindow(std::string_view season, SeasonSubscriptionType type) {
    OnAnyEvent("[season] window_pass_viewed", {{"season_name", season}, {"type", ReportedName(type)}});
}
void IGameLogging::OnSeasonShowcaseWindow(std::string_view season, SeasonSubscriptionType type) {
    OnAnyEvent("[season] window_showcase_viewed", {{"season_name", season}, {"type", ReportedName(type)}});
}
void IGameLogging::OnSeasonLostRewardWindowOpen(std::string_view season) {
    OnAnyEvent("[season] window_reward_left", {{"season_name", season}});
}
void IGameLogging::OnSeasonEnd(std::string_view name) {
    OnAnyEvent("[season] season_end", {{"season_name", name}});
}

} // namespace Purrfold
