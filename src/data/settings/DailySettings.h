// What every day brings: the daily quests, the calendar's presents and the rewards for a growing collection.
#pragma once

#include "data/catalogue/QuestData.h"
#include "data/settings/Settings.h"

namespace Purrfold {

enum class DailyQuestType { MAIN, BONUS };

struct DailyQuestSetting {
    std::string Name;
    // Borrowed from the provider that loaded the setting. `Load` throws when there is no such
    // quest, so a stored setting has one.
    const Purrfold::QuestData* QuestData = nullptr;
    DailyQuestType Type = DailyQuestType::MAIN;
    int Priority = 0;
    ConditionPointer Conditions;
};

class IDailyQuestSettingsProvider : public ISettings {
public:
    virtual const std::vector<DailyQuestSetting*>& GetSettings() const = 0;
    // Null for a name that is not among the daily quests.
    virtual const DailyQuestSetting* GetSetting(std::string_view name) const = 0;
};

class CSVResourceDailyQuestSettingsProvider final : public SettingsProvider<IDailyQuestSettingsProvider> {
public:
    const std::vector<DailyQuestSetting*>& GetSettings() const override { return _settings.InOrder(); }
    const DailyQuestSetting* GetSetting(std::string_view name) const override { return _settings.Find(name); }

protected:
    void Load() override;

private:
    // Owns the quests that `_settings` points to. Declared first, it is destroyed last, so the
    // pointers hold as long as the settings do.
    QuestMap _quests;
    NameMap<DailyQuestSetting> _settings;
};

struct CalendarRewardSetting {
    // -1 stands for no day; the loader uses the same number for a cell that it cannot read.
    int Day = -1;
    // One day can bring several rewards, but all of them have to stand in its single row.
    std::vector<std::string> RewardIds;
};

class ICalendarRewardSettingsProvider : public ISettings {
public:
    // Walking the map goes from the lowest day up, whatever the order of the table. Days without a
    // row have no entry, so look with `find` and expect gaps.
    virtual const std::map<int, CalendarRewardSetting>& GetSettings() const = 0; // by day
};

class CSVResourceCalendarRewardSettingsProvider final
    : public SettingsProvider<ICalendarRewardSettingsProvider> {
public:
    const std::map<int, CalendarRewardSetting>& GetSettings() const override { return _settings; }

protected:
    void Load() override;

private:
    std::map<int, CalendarRewardSetting> _settings;
};

struct CollectionRewardSettings {
    int KnownItemsCount = 0;
    std::string RewardName;
};

class ICollectionRewardSettingsProvider : public ISettings {
public:
    // In the order of the table: nothing sorts by `KnownItemsCount` or drops a repeated count, so
    // callers that need rising thresholds depend on how the table is written.
    virtual const std::vector<CollectionRewardSettings>& Settings() const = 0;
};

class CSVResourceCollectionRewardSettingsProvider final
    : public SettingsProvider<ICollectionRewardSettingsProvider> {
public:
    const std::vector<CollectionRewardSettings>& Settings() const override { return _settings; }

protected:
    void Load() override;

private:
    // Holds the records themselves, so a reload invalidates references into it.
    std::vector<CollectionRewardSettings> _settings;
};

} // namespace Purrfold
