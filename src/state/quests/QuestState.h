// The saved side of quests: what a quest container keeps of each quest that runs. How aims count is the
// quests' own business; all kinds of aims save the same figures and differ by their code.
#pragma once

#include "data/catalogue/AimReport.h"
#include "engine/base/OrderedMap.h"
#include "framework/observe/Subscriptions.h"
#include "state/save/Json.h"

#include <memory>
#include <string>
#include <vector>

namespace Purrfold {

struct QuestAim;
struct QuestData;

enum class QuestAimStatus { ZERO = 0, PROGRESS = 1, FINISHED = 2 };
enum class QuestStatus { INACTIVE = 0, ACTIVE = 1, FINISHED = 2 };
enum class RewardGiveMoment { FINISH = 0, COMPLETE = 1, NEVER = 2 };

struct QuestAimState {
    QuestAimStatus Status = QuestAimStatus::ZERO;
    int Count = 0;
    int CounterValue = 0; // what its counter had when the aim began
    std::string TypeCode; // "merge", "cat_power"...

    // Bound when the quest's container is prepared.
    const QuestAim* Proto = nullptr;
    bool CountsAtHome = false; // what it asks to have counts there, not on an island that he visits

    template <class Archive> void Fields(Archive& a) {
        a("Status", Status);
        a("Count", Count);
        a("CounterValue", CounterValue);
        a("TypeCode", TypeCode);
    }
};

// An aim that is broken, or of a kind that does not exist, is left out when a save is read.
template <>
struct JsonForm<std::shared_ptr<QuestAimState>> : JsonPointerForm<std::shared_ptr<QuestAimState>> {
    static void Read(const JsonValue& json, std::shared_ptr<QuestAimState>& aim) {
        aim = std::make_shared<QuestAimState>();
        try {
            JsonReader::Read(json, *aim);
            if (!IsAimCode(aim->TypeCode)) aim = nullptr;
        } catch (const std::exception& error) {
            LogError(std::string("[QuestAimStateReadConverter] ReadError: ") + error.what());
            aim = nullptr;
        }
    }
};

struct QuestState {
    std::string Name; // in the catalogue
    QuestStatus Status = QuestStatus::ACTIVE;
    std::vector<std::shared_ptr<QuestAimState>> Aims; // in the order of the quest's own aims
    std::vector<std::string> ChosenRewards;
    bool JustRecieved = true; // in this run of the game
    bool RewardCharged = false;
    Purrfold::RewardGiveMoment RewardGiveMoment = Purrfold::RewardGiveMoment::FINISH;

    const QuestData* Proto = nullptr;
    // In this run: its reward is on the way; it was completed, and counts no more.
    bool IsPaying = false, IsCompleted = false;

    template <class Archive> void Fields(Archive& a) {
        a("Name", Name);
        a("Status", Status);
        a("Aims", Aims);
        a("ChosenRewards", ChosenRewards);
        a("JustRecieved", JustRecieved);
        if constexpr (Archive::IsReading) JustRecieved = false;
        a("RewardCharged", RewardCharged);
        a("RewardGiveMoment", RewardGiveMoment);
    }
};

using QuestPointer = std::shared_ptr<QuestState>;

// Whoever has quests: the player, a board, a season, the day.
struct IQuestStateContainer {
    std::vector<QuestPointer> Quests; // in progress
    OrderedMap<std::string, bool> FinishedQuests;

protected:
    template <class Archive> void QuestFields(Archive& a) {
        a("Quests", Quests);
        a("FinishedQuests", FinishedQuests);
    }
};

} // namespace Purrfold
