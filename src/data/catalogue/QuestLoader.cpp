/*
 * Reads the quests of one source from up to three tables in its folder. Marks come first, then the
 * aims that name them, then the quests that name both, so each step can resolve names to records
 * already loaded. Quests share ownership of their aims and marks, which therefore outlive the maps
 * used for the lookup. Rewards are different: a quest holds plain pointers to what `RewardLoader`
 * returns and does not own them.
 */
#include "data/catalogue/QuestLoader.h"

#include "data/catalogue/QuestAims.h"
#include "data/catalogue/RecordReader.h"
#include "data/rewards/RewardLoader.h"
#include "data/tables/FileLoader.h"

namespace Purrfold {

namespace {

using QuestAims = std::map<std::string, std::shared_ptr<const QuestAim>, std::less<>>;

// The columns of "quests".
enum QuestCell {
    // The members follow the order of the columns; one put in between shifts every cell after it.
    NAME,
    GROUP,
    TITLE,
    DESCRIPTION,
    IMAGE,
    FINISH_MARK,
    AIMS,
    REWARDS,
    REWARD_COUNT,
    AUTO_GIVE,
    AUTO_COMPLETE,
    MAIN,
    HIDDEN,
    LEVEL_CONDITION,
    STAR_COUNT,
    SKIP_COST,
};

// The cells are name, target, type word, priority, and the two coordinates of the cell. A row
// without a name or with an unknown type is reported and left out; the others still load.
QuestMarks LoadMarks(const std::string& folder) {
    static const std::map<std::string, QuestMarkType, std::less<>> types = {
        {"tap", QuestMarkType::TAP},
        {"swipe", QuestMarkType::SWIPE},
        {"double_tap", QuestMarkType::DOUBLETAP}};
    QuestMarks marks;
    const auto read = [&](const RecordReader& row) {
        const std::string name = row.Text(0), word = row.Text(2);
        const auto type = types.find(word);
        if (name.empty()) {
            ReportFault("Empty quest mark name");
        } else if (type == types.end()) {
            ReportFault("Unknown type name " + word + " of mark " + name);
        } else {
            // When a name occurs twice, the later row replaces the earlier one.
            marks[name] = std::make_shared<QuestMark>(
                QuestMark{name, row.Text(1), type->second, row.Int(3), row.Int(4), row.Int(5)});
        }
    };
    ReadTable(folder + "quest_marks", read, HeaderRow::None);
    return marks;
}

QuestAims LoadAims(const std::string& folder, const QuestMarks& marks) {
    QuestAims aims;
    const auto read = [&](const RecordReader& row) {
        const std::string name = row.Text(0);
        if (name.empty()) {
            ReportFault("Empty quest aim name");
        } else if (auto aim = LoadQuestAim(row, marks)) {
            // Only aims that could be read get in. A quest that names a rejected one finds nothing
            // and goes on without it.
            aims[name] = std::move(aim);
        } else {
            ReportFault("Can't parse quest aim (" + row.Text(1) + ") " + name);
        }
    };
    ReadTable(folder + "quest_aims", read, HeaderRow::None);
    return aims;
}

// The table is searched before the word "auto" is considered, so a mark that is really called
// "auto" wins. The mark made for "auto" keeps the defaults: a tap with priority 0 and cell 0, 0.
std::shared_ptr<const QuestMark> FindFinishMark(const RecordReader& row, const QuestMarks& marks) {
    const std::string name = row.Text(FINISH_MARK);
    if (const auto mark = marks.find(name); mark != marks.end()) return mark->second;
    // A tap on whatever is registered under the quest's own name.
    if (name == "auto") return std::make_shared<QuestMark>(QuestMark{name, row.Text(NAME)});
    if (!IsNothing(name)) NoteFault("finish mark \"" + name + "\" does not exist");
    return nullptr;
}

QuestData ReadQuest(const RecordReader& row, const QuestMarks& marks, const QuestAims& aims) {
    QuestData quest;
    quest.Name = row.Text(NAME);
    quest.Group = row.String(GROUP);
    quest.Title = row.TextKey(TITLE);
    quest.Description = row.TextKey(DESCRIPTION);
    quest.Image = row.Image(IMAGE);
    quest.FinishMark = FindFinishMark(row, marks);
    // Aims keep the order of the cell, and an unknown name is skipped without leaving a hole.
    for (const auto& name : row.List(AIMS)) {
        if (const auto aim = aims.find(name); aim != aims.end()) {
            quest.Aims.push_back(aim->second);
        } else {
            NoteFault("quest aim \"" + name + "\" does not exist");
        }
    }
    for (const auto& name : row.Names(REWARDS, NameKind::Reward))
        if (const RewardData* reward = RewardLoader::Instance().Get(name)) quest.Rewards.push_back(reward);
    // Has to follow the loop above, because the default is the number of rewards found, not of
    // names written: three names of which one has no reward give 2.
    quest.RewardCount = row.Int(REWARD_COUNT, int(quest.Rewards.size()));
    quest.IsAutoGive = row.Bool(AUTO_GIVE);
    quest.IsAutoComplete = row.Bool(AUTO_COMPLETE);
    quest.IsMain = row.Bool(MAIN);
    quest.IsHidden = row.Bool(HIDDEN);
    quest.LevelCondition = row.Condition(LEVEL_CONDITION);
    quest.StarCount = row.Int(STAR_COUNT);
    quest.SkipCost = row.Money(SKIP_COST);
    // Flattens the rewards into one list: a reward with two entries followed by one with three
    // gives five, in that order.
    for (const RewardData* reward : quest.Rewards)
        quest.RewardsAsStuff.insert(quest.RewardsAsStuff.end(), reward->Stuff.begin(), reward->Stuff.end());
    return quest;
}

// Only reports; the quest is kept either way. A quest that lacks both title and image is reported
// once, and each aim with a gap adds a report of its own.
void CheckLooks(const QuestData& quest) {
    if (quest.IsHidden) return;
    const std::string warning = "Missing descriptive parameters of non-hidden quest " + quest.Name;
    if (quest.Title.empty() || quest.Description.empty() || !quest.Image) ReportGap(warning);
    for (const auto& aim : quest.Aims)
        if (aim->Description.empty() || !aim->Image) ReportGap(warning + " aim");
}

// The folder is a path below "Data\", such as "Daily\", or empty.
QuestMap LoadFolder(const std::string& folder, QuestSource source) {
    QuestMap quests;
    // A source may have no quests at all. Leaving here also keeps the tables of marks and aims
    // from being read for nothing.
    if (!FileLoader::Exists("Data\\" + folder + "quests")) return quests;
    const QuestMarks marks = LoadMarks(folder);
    const QuestAims aims = LoadAims(folder, marks);
    const auto read = [&](const RecordReader& row) {
        QuestData quest = ReadQuest(row, marks, aims);
        quest.Source = source;
        // Such a quest is dropped. This also happens when the cell names aims but none of them was
        // loaded.
        if (quest.Aims.empty()) {
            ReportFault("No aims in quest " + quest.Name);
            return;
        }
        CheckLooks(quest);
        quests.Set(quest.Name, quest);
    };
    ReadTable(folder + "quests", read, HeaderRow::None);
    return quests;
}

} // namespace

QuestMap QuestLoader::LoadLevelQuests(const std::string& levelName) {
    // The folder must end in a backslash, since table names are appended directly: a level "Farm"
    // leads to "Data\Levels\Farm\quests".
    return LoadFolder("Levels\\" + levelName + "\\", QuestSource::LEVEL);
}
QuestMap QuestLoader::LoadPlayerQuests() {
    return LoadFolder("", QuestSource::PLAYER);
}
QuestMap QuestLoader::LoadSeasonQuests() {
    return LoadFolder("Seasons\\", QuestSource::SEASON);
}
QuestMap QuestLoader::LoadDailyQuests() {
    return LoadFolder("Daily\\", QuestSource::DAILY);
}

// Puts a new condition in place of the old one and does not change that one, so copies of the
// quest made earlier keep theirs.
void QuestData::SetCondition(ConditionGroups groups) {
    LevelCondition = std::make_shared<ConditionCompiledData>(std::move(groups));
}

} // namespace Purrfold
