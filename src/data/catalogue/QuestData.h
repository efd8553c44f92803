// What quests ask for and pay, and the marks that point the player to it.
#pragma once

#include "data/catalogue/AimReport.h"
#include "data/catalogue/CellTypes.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Purrfold {

struct RewardData;

// Where a quest comes from. No quest is of ANY: lists that accept every source say so with it.
enum class QuestSource { LEVEL, PLAYER, SEASON, DAILY, ANY };
constexpr auto EnumNames(QuestSource) {
    return std::to_array<EnumName<QuestSource>>({{"LEVEL", QuestSource::LEVEL},
                                                 {"PLAYER", QuestSource::PLAYER},
                                                 {"SEASON", QuestSource::SEASON},
                                                 {"DAILY", QuestSource::DAILY},
                                                 {"ANY", QuestSource::ANY}});
}
enum class QuestMarkType { TAP = 1, SWIPE, DOUBLETAP };

// Shows a pointer on whatever is registered under the target's name.
struct QuestMark {
    std::string Name, TargetName;
    QuestMarkType Type = QuestMarkType::TAP;
    int Priority = 0; // lower is shown first
    int X = 0, Y = 0; // a cell: where a swipe leads, or where the camera goes for a tap
};
using QuestMarks = std::map<std::string, std::shared_ptr<const QuestMark>, std::less<>>;

// One countable goal. Kinds that need more than a count derive from it; see QuestAims.h.
struct QuestAim {
    virtual ~QuestAim() = default;

    std::string Name;
    std::string Code; // the kind's word, the same that progress is reported with
    std::string_view LogName;
    std::string Description;
    SpriteHolder Image;
    std::shared_ptr<const QuestMark> Mark;
    int Count = 1;
    std::string Counter;    // counts along with every step
    std::string UseCounter; // what it counted before the aim began counts already

    const std::string& TypeCode() const { return Code; }
    // How far a report of this aim's code brings it; nothing when the report is about something else.
    virtual std::optional<int> StepFor(const AimParameters&) const { return 1; }
    virtual std::string ToString() const; // for the log

protected:
    std::string Describe(std::string_view head) const;
    virtual std::string Details() const;
};

struct QuestData {
    QuestSource Source = QuestSource::LEVEL;
    std::string Name;
    std::string Group; // of one group only one quest runs at a time
    std::string Title, Description;
    SpriteHolder Image;
    std::vector<std::shared_ptr<const QuestAim>> Aims;
    std::vector<const RewardData*> Rewards;
    int RewardCount = 0;
    bool IsAutoGive = false, IsAutoComplete = false, IsMain = false, IsHidden = false;
    std::shared_ptr<const QuestMark> FinishMark; // shown while the quest waits to be claimed
    ConditionPointer LevelCondition;
    int StarCount = 0;
    MoneyList SkipCost;
    StuffList RewardsAsStuff; // all that the rewards hold, in order

    // Whether it may be offered now.
    bool Check(const RewardOptions* options = nullptr) const { return Holds(LevelCondition, options); }
    bool CanSkip() const { return !SkipCost.empty(); }
    // The quest may be offered when any of these groups has all its conditions true.
    void SetCondition(ConditionGroups groups);
};
using QuestMap = NameMap<QuestData>;

} // namespace Purrfold
