/*
 * Builds the record of a level from the tables in its folder and keeps the order of all levels.
 * The constructor reads only the names in "levels"; a level's own tables wait for the first Get,
 * whose result stays in _levels. ReadLevel looks up the key of each row in a map of setters, then
 * adds the spawns, flying rewards, quests and shop slots from their own loaders. The index methods
 * work on the list of names alone and never read a level.
 */
#include "data/catalogue/LevelLoader.h"

#include "data/catalogue/LevelTables.h"
#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/RecordReader.h"
#include "data/catalogue/ShopLoader.h"
#include "data/formats/StuffKinds.h"
#include "data/formats/StuffParser.h"
#include "data/rewards/RewardChooserLoader.h"

namespace Purrfold {

namespace {

// Column 0 holds the key and the value starts here; a cell of the board takes this column and the
// next.
constexpr int VALUE = 1;

// The prefix turns the bare cell into the common stuff notation, so "x" is parsed as "hint:x", and
// As narrows the result to a hint.
std::shared_ptr<const StuffHint> ReadHint(const RecordReader& row) {
    return As<StuffHint>(StuffParser::Parse("hint:" + row.Text(VALUE)));
}
// The coordinates are taken as written, without the shift by one that LoadCampItems makes.
CellCoords ReadCell(const RecordReader& row) {
    return {row.Int(VALUE), row.Int(VALUE + 1)};
}

using SetValue = void (*)(LevelData&, const RecordReader&);
// The lambdas capture nothing, which lets them become plain function pointers. "hint" and
// "start_hint" set the same field, so the later row wins. The -1 given to Int matches the defaults
// in LevelData, where it means no limit or the common constant, while 0 would be a real number.
const std::map<std::string_view, SetValue> keys = {
    {"center", [](auto& level, auto& row) { level.Center = ReadCell(row); }},
    {"resize_coords", [](auto& level, auto& row) { level.ResizeCoords = ReadCell(row); }},
    {"need_resize", [](auto& level, auto& row) { level.NeedResize = row.Bool(VALUE); }},
    {"hint", [](auto& level, auto& row) { level.StartHint = ReadHint(row); }},
    {"start_hint", [](auto& level, auto& row) { level.StartHint = ReadHint(row); }},
    {"finish_hint", [](auto& level, auto& row) { level.FinishHint = ReadHint(row); }},
    {"power", [](auto& level, auto& row) { level.Power = row.Int(VALUE); }},
    {"star_count", [](auto& level, auto& row) { level.StarCount = row.Int(VALUE); }},
    {"camp_countdown", [](auto& level, auto& row) { level.CampCountdown = row.Int(VALUE); }},
    {"nursery_countdown", [](auto& level, auto& row) { level.NurseryCountdown = row.Int(VALUE); }},
    {"auto_fly", [](auto& level, auto& row) { level.IsAutoFly = row.Bool(VALUE); }},
    {"draggable", [](auto& level, auto& row) { level.Draggable = row.Bool(VALUE); }},
    {"finish_seed", [](auto& level, auto& row) { level.FinishSeed = row.SeedItems(VALUE); }},
    {"max_quests", [](auto& level, auto& row) { level.MaxQuests = row.Int(VALUE); }},
    {"merge_points", [](auto& level, auto& row) { level.MergePoints = row.Int(VALUE, -1); }},
    {"merge_points_buy_count",
     [](auto& level, auto& row) { level.MergePointsBuyCount = row.Int(VALUE, -1); }},
    {"merge_points_buy_cost", [](auto& level, auto& row) { level.MergePointsBuyCost = row.Money(VALUE); }},
    {"merge_auto_reward_count",
     [](auto& level, auto& row) { level.MergeAutoRewardCount = row.Int(VALUE, -1); }},
    {"merge_auto_reward_chooser",
     [](auto& level, auto& row) { level.MergeAutoRewardChooser = row.Chooser(VALUE); }},
    {"finish_reward_chooser", [](auto& level, auto& row) { level.FinishRewardChooser = row.Chooser(VALUE); }},
    {"cat_bonus_stamina", [](auto& level, auto& row) { level.CatBonusStamina = row.Int(VALUE); }},
    {"low_performance_search", [](auto& level, auto& row) { level.LowPerformanceSearch = row.Bool(VALUE); }},
    {"shop_condition", [](auto& level, auto& row) { level.ShopCondition = row.Condition(VALUE); }},
    {"event_shop_condition", [](auto& level, auto& row) { level.EventShopCondition = row.Condition(VALUE); }},
    {"show_main_quest", [](auto& level, auto& row) { level.ShowMainQuest = row.Bool(VALUE); }},
};

LevelData ReadLevel(const std::string& name) {
    LevelData level;
    ReadTable("Levels\\" + name + "\\level", [&](const RecordReader& row) {
        const std::string key = row.Text(0);
        if (const auto set = keys.find(key); set != keys.end()) {
            set->second(level, row);
        } else {
            ReportFault("Unknown level parameter " + key);
        }
    });
    level.CatSpawns = LoadCatSpawns(name);
    level.EnemySpawns = LoadEnemySpawns(name);
    level.AutoAdds = LoadAutoAdds(name);
    level.Quests = QuestLoader::LoadLevelQuests(name);
    level.ShopSlots = ShopLoader::Instance().Load(name);
    return level;
}

} // namespace

LevelLoader::LevelLoader() {
    ReadTable("levels", [this](const RecordReader& row) {
        // The size before the push is the place of the new name, so the first row gets 0 and
        // _names[place] gives the name back.
        _places[row.Text(0)] = int(_names.size());
        _names.push_back(row.Text(0));
    });
}

// ReadLevel finishes before Set is called, so a read that throws stores nothing and the next call
// starts afresh. The name is not checked against the list.
const LevelData* LevelLoader::Get(const std::string& name) {
    if (const LevelData* read = _levels.Find(name)) return read;
    return &_levels.Set(name, ReadLevel(name));
}

std::optional<std::string> LevelLoader::GetLevelByIndex(int index) const {
    if (index < 0 || index >= int(_names.size())) return std::nullopt;
    return _names[std::size_t(index)];
}

std::optional<std::string> LevelLoader::GetNextLevel(std::string_view name) const {
    const int index = GetLevelIndex(name);
    // Without this test an unknown name would give -1 + 1 = 0 and so lead to the first level. The
    // last level has none after it, because GetLevelByIndex refuses the index.
    return index < 0 ? std::nullopt : GetLevelByIndex(index + 1);
}

int LevelLoader::GetLevelIndex(std::string_view name) const {
    const auto place = _places.find(name);
    return place == _places.end() ? -1 : place->second;
}

} // namespace Purrfold
