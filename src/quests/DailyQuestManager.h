// The day's quests: a fresh set every midnight, UTC, once the player's cats are strong enough.
#pragma once

#include "engine/base/Connection.h"
#include "quests/QuestsSM.h"

#include <optional>

namespace Purrfold {

struct DailyQuestSetting;
struct DailyQuestState;

class DailyQuestManager {
public:
    // When the player is loaded: goes on with today's set, or waits until it is unlocked.
    void Initialize();

    bool IsUnlocked() const;
    const QuestsSM::Models& GetCurrentQuests() const {
        return _today;
    }                                                         // in the order in which they are shown
    QuestPointer GetQuestState(const QuestData& quest) const; // none when it is completed
    int GetFinishedQuestsCount() const;

private:
    using Settings = std::vector<const DailyQuestSetting*>;

    void GenerateQuests();
    void BeginNewDay();
    void Register(Settings settings);
    void CountFinished(const QuestPointer& quest);
    static Settings Restore(const DailyQuestState& saved);
    static Settings ChooseQuests();

    QuestsSM::Models _today;
    Connection _unlocking, _finishing, _midnight, _announcement;
};

} // namespace Purrfold
