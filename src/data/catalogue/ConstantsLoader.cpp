#include "data/catalogue/ConstantsLoader.h"

#include "data/catalogue/EnemiesLoader.h"
#include "data/catalogue/RecordReader.h"
#include "engine/base/Log.h"

namespace Purrfold {

namespace {

constexpr int VALUE = 1;

using SetValue = void (*)(ConstantsData&, const RecordReader&);
const std::map<std::string_view, SetValue> keys = {
    {"power_speed", [](auto& c, auto& row) { c.PowerSpeed = row.Float(VALUE, 1); }},
    {"power_max", [](auto& c, auto& row) { c.PowerMax = row.Int(VALUE); }},
    {"max_quests", [](auto& c, auto& row) { c.MaxQuests = row.Int(VALUE); }},
    {"max_active_cats", [](auto& c, auto& row) { c.MaxActiveCats = row.Int(VALUE); }},
    {"play_enable_quest", [](auto& c, auto& row) { c.PlayEnableQuest = row.Name(VALUE, NameKind::Quest); }},
    {"finish_level_seed", [](auto& c, auto& row) { c.FinishLevelSeed = row.SeedItems(VALUE); }},
    {"merge_points_buy_count", [](auto& c, auto& row) { c.MergePointsBuyCount = row.Int(VALUE); }},
    {"merge_points_buy_cost", [](auto& c, auto& row) { c.MergePointsBuyCost = row.Money(VALUE); }},
    {"merge_auto_reward_count", [](auto& c, auto& row) { c.MergeAutoRewardCount = row.Int(VALUE); }},
    {"merge_auto_reward_chooser", [](auto& c, auto& row) { c.MergeAutoRewardChooser = row.Chooser(VALUE); }},
    {"default_language",
     [](auto& c, auto& row) {
         if (const std::string code = row.Text(VALUE); !code.empty()) c.DefaultLanguageCode = code;
     }},
    {"collect_priority_min", [](auto& c, auto& row) { c.CollectPriorityMin = row.Int(VALUE); }},
    {"collect_priority_double_speed", [](auto& c, auto& row) { c.CollectPrioritySpeed = row.Float(VALUE); }},
    {"price_power_per_unit", [](auto& c, auto& row) { c.PricePowerPerUnit = row.Money(VALUE); }},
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
    // The settings provider serves these.
    {"daily_quests_main_type_count", [](auto&, auto& row) { row.Int(VALUE); }},
    {"daily_quests_bonus_type_count", [](auto&, auto& row) { row.Int(VALUE); }},
};

std::string Print(const MoneyList& money) {
    if (money.empty()) return "none";
    std::string text = "{ ";
    for (const auto& entry : money)
        text += (&entry == &money.front() ? "" : ", ") + entry.ToString();
    return text + " }";
}
const char* Print(bool flag) {
    return flag ? "True" : "False";
}

void LogStart(const PlayerData& p) {
    LogInfo(
        "Start player data, money: " + Print(p.Money) + ", maxMoney: " + Print(p.MaxMoney) +
        ", catPower: " + std::to_string(p.CatPower) + ", catPowerLevel: " + std::to_string(p.CatPowerLevel) +
        ", power: " + std::to_string(p.Power) + ", starCount: " + std::to_string(p.StarCount) +
        ", isPlayEnabled: " + Print(p.IsPlayEnabled) + ", isCampEnabled: " + Print(p.IsCampEnabled) +
        ", isNurseryEnabled: " + Print(p.IsNurseryEnabled) + ", isSoundEnabled: " + Print(p.IsSoundEnabled));
}

} // namespace

ConstantsLoader::ConstantsLoader() {
    ReadTable("constants", [this](const RecordReader& row) {
        const std::string key = row.Text(0);
        if (const auto set = keys.find(key); set != keys.end()) {
            set->second(Constants, row);
        } else {
            LogWarning("Unknown constant: " + key);
        }
    });
}

PlayerLoader::PlayerLoader() {
    const CsvTable table = CsvTable::Load("Data\\player");
    if (table.RowCount() == 0) throw std::runtime_error("player.csv has no row for the new player");
    bool isRead = false;
    table.ForEach([&](const TableRow& cells) {
        if (std::exchange(isRead, true)) return;
        const RecordReader row(cells);
        _player.Money = row.Money(0);
        _player.MaxMoney = row.Money(1);
        _player.CatPower = row.Int(2);
        _player.CatPowerLevel = CatPowerLoader::Instance().CalcLevel(_player.CatPower);
        _player.Power = row.Int(3);
        _player.StarCount = row.Int(4);
        _player.IsPlayEnabled = row.Bool(5);
        _player.IsCampEnabled = row.Bool(6);
        _player.IsNurseryEnabled = row.Bool(7);
        _player.IsSoundEnabled = row.Bool(8);
    });
    LogStart(_player);
}

} // namespace Purrfold
