/*
 * Maps the name of each constant to the code that reads its value from a row and stores it.
 * Callers ask for an entry by name or for the list of names; the reading itself happens when they
 * apply the entry to a target and a row. The same entries serve two kinds of target,
 * ConstantsSettings and ConstantsData, and differ between them only for the daily quests.
 */
#include "data/catalogue/KnownConstants.h"

#include "data/catalogue/ConstantsLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/settings/ConstantsProvider.h"

namespace Purrfold {

namespace {

constexpr int VALUE = 1;

// A price that names nothing keeps the one before.
void SetMoney(MoneyList& price, const RecordReader& row) {
    // Reads into a local first, because assigning an empty list outright would wipe the price
    // already there.
    if (MoneyList read = row.Money(VALUE); !read.empty()) price = std::move(read);
}

// Only the settings hold what the daily quests go by.
template <class Set> void SetDaily(ConstantsSettings& settings, Set set) {
    set(settings);
}
// Chosen by the type of the target. The function passed in is never called, so its body is not
// compiled for ConstantsData, which thus needs no daily quest members, and the cell is not read
// either.
template <class Set> void SetDaily(ConstantsData&, Set) {}

// The lambdas are generic so that one entry fits both targets. A member written directly must
// therefore exist in both types under the same name; one that only the settings have must go
// through SetDaily. The keys are views of string literals, which last as long as the program.
const std::map<std::string_view, KnownConstant> constants = {
    {"power_speed", [](auto& c, auto& row) { c.PowerSpeed = row.Float(VALUE, 1); }},
    {"power_max", [](auto& c, auto& row) { c.PowerMax = row.Int(VALUE); }},
    {"max_quests", [](auto& c, auto& row) { c.MaxQuests = row.Int(VALUE); }},
    {"max_active_cats", [](auto& c, auto& row) { c.MaxActiveCats = row.Int(VALUE); }},
    {"play_enable_quest", [](auto& c, auto& row) { c.PlayEnableQuest = row.Name(VALUE, NameKind::Quest); }},
    {"finish_level_seed", [](auto& c, auto& row) { c.FinishLevelSeed = row.SeedItems(VALUE); }},
    {"merge_points_buy_count", [](auto& c, auto& row) { c.MergePointsBuyCount = row.Int(VALUE); }},
    {"merge_points_buy_cost", [](auto& c, auto& row) { SetMoney(c.MergePointsBuyCost, row); }},
    {"merge_auto_reward_count", [](auto& c, auto& row) { c.MergeAutoRewardCount = row.Int(VALUE); }},
    {"merge_auto_reward_chooser", [](auto& c, auto& row) { c.MergeAutoRewardChooser = row.Chooser(VALUE); }},
    {"default_language",
     [](auto& c, auto& row) {
         // An empty cell keeps the language set before, unlike default_cat_type_from_portals,
         // which takes over even an empty text.
         if (const std::string code = row.Text(VALUE); !code.empty()) c.DefaultLanguageCode = code;
     }},
    {"collect_priority_min", [](auto& c, auto& row) { c.CollectPriorityMin = row.Int(VALUE); }},
    {"collect_priority_double_speed", [](auto& c, auto& row) { c.CollectPrioritySpeed = row.Float(VALUE); }},
    {"price_power_per_unit", [](auto& c, auto& row) { SetMoney(c.PricePowerPerUnit, row); }},
    {"cat_power_visible_percent", [](auto& c, auto& row) { c.CatPowerVisiblePercent = row.Int(VALUE); }},
    {"camp_start_cells_count", [](auto& c, auto& row) { c.CampStartCellsCount = row.Int(VALUE); }},
    {"camp_total_cells_count", [](auto& c, auto& row) { c.CampTotalCellsCount = row.Int(VALUE); }},
    {"default_cat_type_from_portals",
     [](auto& c, auto& row) { c.DefaultCatTypeFromPortals = row.Text(VALUE); }},
    {"hours_before_end_event", [](auto& c, auto& row) { c.HoursBeforeEndEvent = row.Int(VALUE); }},
    {"premium_shop_bonuses_refresh_time_in_seconds",
     [](auto& c, auto& row) { c.BonusesRefreshTimeInSeconds = row.Int(VALUE); }},
    {"bank_video_placement_name", [](auto& c, auto& row) { c.BankVideoPlacementName = row.String(VALUE); }},
    {"max_external_spawn_time_intervals",
     [](auto& c, auto& row) { c.MaxExternalSpawnTimeIntervals = row.Int(VALUE); }},
    {"max_subscription_duration_days", [](auto& c, auto& row) { c.MaxSubsDuration = row.Int(VALUE); }},
    {"stack_amount_description_key",
     [](auto& c, auto& row) { c.StackAmountDescriptionKey = row.TextKey(VALUE); }},
    {"daily_quests_main_type_count",
     [](auto& c, auto& row) { SetDaily(c, [&](auto& s) { s.DailyQuestsMainTypeCount = row.Int(VALUE); }); }},
    {"daily_quests_bonus_type_count",
     [](auto& c, auto& row) { SetDaily(c, [&](auto& s) { s.DailyQuestsBonusTypeCount = row.Int(VALUE); }); }},
    {"daily_quests_calendar_rewards_unlock_cat_power",
     [](auto& c, auto& row) {
         // Capturing the row by reference is enough, as SetDaily either calls the function at once
         // or drops it.
         SetDaily(c, [&](auto& s) { s.DailyQuestsCalendarRewardsUnlockCatPower = row.Int(VALUE); });
     }},
};

} // namespace

// The names come in the sorted order of the map and not as written above, so
// bank_video_placement_name is first.
std::vector<std::string> ConstantNames() {
    std::vector<std::string> names;
    for (const auto& [name, constant] : constants)
        names.emplace_back(name);
    return names;
}

// Null for a key that is not in the map. Otherwise the pointer leads into the map itself, which
// does not change after it is made, so the caller may keep it but does not own it.
const KnownConstant* FindConstant(std::string_view key) {
    const auto found = constants.find(key);
    return found == constants.end() ? nullptr : &found->second;
}

} // namespace Purrfold
