/*
 * Loads the daily quests, the calendar and the collection rewards, each into its own provider and
 * from empty containers. Quest names and calendar days must be unique, and a repeat throws;
 * collection rewards are simply appended in table order.
 */
#include "data/settings/DailySettings.h"

#include "data/catalogue/QuestLoader.h"
#include "data/catalogue/RecordReader.h"

namespace Purrfold {

void CSVResourceDailyQuestSettingsProvider::Load() {
    _settings = {};
    // The quests must be there before the rows, which look them up by name. The old settings go
    // first because they point to the old quests.
    _quests = QuestLoader::LoadDailyQuests();
    ReadTable("Daily\\daily_quests", [this](const RecordReader& row) {
        DailyQuestSetting setting;
        setting.Name = row.String(0);
        setting.QuestData = _quests.Find(setting.Name);
        if (!setting.QuestData) throw std::runtime_error("Daily quest not found " + setting.Name);
        if (_settings.Contains(setting.Name)) throw std::runtime_error(setting.Name + " stands here twice");
        // A missing cell means main. Any word but "Main" or "main" gives a bonus quest, with a
        // fault noted unless it is "bonus" in some casing.
        const std::string type(row.Row()[1].value_or("Main"));
        setting.Type = type == "Main" || type == "main" ? DailyQuestType::MAIN : DailyQuestType::BONUS;
        if (setting.Type == DailyQuestType::BONUS && LowerCase(type) != "bonus")
            NoteFault("\"" + type + "\" reads as bonus");
        setting.Priority = row.Int(2);
        setting.Conditions = row.Condition(3);
        _settings.Set(setting.Name, setting);
    });
}

void CSVResourceCalendarRewardSettingsProvider::Load() {
    _settings.clear();
    ReadTable("calendar_rewards", [this](const RecordReader& row) {
        // A cell that is no number gives -1 and so fails the same check as a negative day.
        const int day = row.NumberOr(0, -1);
        if (day < 0) NoteFault("\"" + row.Text(0) + "\" is no day");
        if (_settings.contains(day))
            throw std::runtime_error("day " + std::to_string(day) + " stands here twice");
        _settings[day] = {day, row.Names(1, NameKind::Reward)};
    });
}

void CSVResourceCollectionRewardSettingsProvider::Load() {
    _settings.clear();
    ReadTable("collection_rewards", [this](const RecordReader& row) {
        _settings.push_back({row.Int(0), row.OptionalName(1, NameKind::Reward)});
    });
}

} // namespace Purrfold
