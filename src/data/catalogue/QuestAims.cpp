/*
 * Builds one quest aim from one row of "quest_aims". The row's code picks an entry in the table
 * `kinds`; the reader named there creates the record type that fits and fills the fields only that
 * kind has. `LoadQuestAim` then adds the fields that all aims share. `IsAimCode` searches the same
 * table, so a code is known to both or to neither.
 */
#include "data/catalogue/QuestAims.h"

#include "data/catalogue/RecordReader.h"

#include <algorithm>

namespace Purrfold {

namespace {

// The values are column positions, so their order is that of the table. What the last three hold
// depends on the kind: for "merge" they are the item, the flag for greater ones and the count, for
// "heal" the first is the count, and for "resource_count" they are currency, sign and value.
enum Cell { NAME, CODE, DESCRIPTION, IMAGE, MARK, COUNTER, USE_COUNTER, FIRST, SECOND, THIRD };

using AimPointer = std::shared_ptr<QuestAim>;
using ReadAim = AimPointer (*)(const RecordReader&);

// Returns the concrete type and not `AimPointer`, so that a reader can still set the fields of its
// own kind before the pointer is converted to the base.
template <class Aim> std::shared_ptr<Aim> Counting(int count) {
    auto aim = std::make_shared<Aim>();
    aim->Count = count;
    return aim;
}

AimPointer Item(const RecordReader& row) {
    // The count stands third here because the second cell holds the flag; the readers for tags
    // take it from the second.
    auto aim = Counting<QuestAimItemBase>(row.Int(THIRD, 1));
    aim->Item = row.Name(FIRST, NameKind::Unit);
    aim->IsAnyGreater = row.Bool(SECOND);
    return aim;
}
// The kind of name is a template argument and not a parameter, so that each variant is a plain
// function that fits `ReadAim`. It only decides what the name is checked against; the record does
// not keep it.
template <NameKind Kind> AimPointer Tagged(const RecordReader& row) {
    auto aim = Counting<QuestAimItemTagBase>(row.Int(SECOND, 1));
    aim->Tag = row.Name(FIRST, Kind);
    return aim;
}
// The "have" kinds.
template <NameKind Kind> AimPointer OnBoard(const RecordReader& row) {
    // All three kinds put their name into `Tag`, be it a unit, a tag or a collection type.
    // Afterwards only the aim's code tells which of them is meant.
    auto aim = Counting<QuestAimBoardCount>(row.Int(SECOND, 1));
    aim->Tag = row.Name(FIRST, Kind);
    return aim;
}
// Needs the board's record type but no cells: `Tag` stays empty and one step is enough.
AimPointer BoardIsFull(const RecordReader&) {
    return Counting<QuestAimBoardCount>(1);
}
AimPointer Once(const RecordReader&) {
    return Counting<QuestAim>(1);
}
AimPointer Counted(const RecordReader& row) {
    return Counting<QuestAim>(row.Int(FIRST, 1));
}
AimPointer Amount(const RecordReader& row) {
    return Counting<QuestAimAmount>(row.Int(FIRST, 1));
}
AimPointer CatPower(const RecordReader& row) {
    auto aim = Counting<QuestAimCatPower>(1);
    aim->CatPower = row.Int(FIRST);
    return aim;
}
AimPointer DaysWithoutPayments(const RecordReader& row) {
    // The default is 0 here, not 1 as for most counts. The same number goes into `DayCount`.
    auto aim = Counting<QuestAimDaysWithoutPayments>(row.Int(FIRST));
    aim->DayCount = aim->Count;
    return aim;
}
AimPointer EventPoints(const RecordReader& row) {
    auto aim = Counting<QuestAimEventPoints>(row.Int(SECOND, 1));
    aim->EventName = row.Name(FIRST, NameKind::Event);
    return aim;
}
AimPointer KeyCloudReveal(const RecordReader& row) {
    auto aim = Counting<QuestAimKeyCloudReveal>(row.Int(SECOND, 1));
    // Without a group the value is -1, which the record takes as any group.
    aim->CloudGroup = row.Int(FIRST, -1);
    return aim;
}
AimPointer Level(const RecordReader& row) {
    auto aim = Counting<QuestAimLevel>(row.Int(SECOND, 1));
    aim->Level = row.Name(FIRST, NameKind::Level);
    return aim;
}
AimPointer MoneyCap(const RecordReader& row) {
    auto aim = Counting<QuestAimMoneyCap>(row.Int(SECOND, 1));
    aim->MoneyName = row.Currency(FIRST);
    return aim;
}
AimPointer QuestInfo(const RecordReader& row) {
    auto aim = Counting<QuestAimQuestInfo>(1);
    // "-" has to become empty here, because this record knows only the empty name as any quest.
    // The event and level kinds accept "-" as well and keep the cell as written.
    aim->Quest = row.OptionalName(FIRST, NameKind::Quest);
    return aim;
}
AimPointer QuestsComplete(const RecordReader& row) {
    auto aim = Counting<QuestAimQuestsComplete>(row.Int(SECOND, 1));
    aim->LevelName = row.Name(FIRST, NameKind::Level);
    aim->Source = row.Enum(THIRD, QuestSource::ANY);
    return aim;
}
AimPointer ResourceCount(const RecordReader& row) {
    const int value = row.Int(THIRD);
    // Watching for an empty purse, too, takes a step that play has to make.
    auto aim = Counting<QuestAimResourceCount>(std::max(1, value));
    aim->MoneyName = row.Currency(FIRST);
    aim->Sign = row.Int(SECOND);
    // Kept as read, while `Count` is at least 1: a value of 50 gives 50 for both, a value of 0
    // gives `MoneyValue` 0 and `Count` 1.
    aim->MoneyValue = value;
    return aim;
}
AimPointer Reveal(const RecordReader& row) {
    auto aim = Counting<QuestAimReveal>(row.Int(SECOND, 1));
    aim->Power = row.Int(FIRST);
    return aim;
}

// An entry with two parts is logged under its code, since `name` starts as a copy of `code`. A
// third part replaces that, so "heal_all" is logged as "heal". Both views point to string
// literals, which is why an aim can keep `LogName` as a view.
struct AimKind {
    std::string_view code;
    ReadAim read;
    std::string_view name = code; // in the log
};

// Every kind of aim. What a report does for it says the record that `read` makes.
constexpr AimKind kinds[] = {
    {"buy", Item},
    {"cat_drag_on", Item},
    {"collect", Item},
    {"die_collect", Item},
    {"die_dead_merge", Item},
    {"die_timeout", Item},
    {"double_tap", Item},
    {"item", Item},
    {"kill_enemies", Item},
    {"merge", Item},
    {"merge5", Item},
    {"tap", Item},
    {"buy_tag", Tagged<NameKind::Tag>},
    {"cat_drag_on_tag", Tagged<NameKind::Tag>},
    {"collect_tag", Tagged<NameKind::Tag>},
    {"die_collect_tag", Tagged<NameKind::Tag>},
    {"die_dead_merge_tag", Tagged<NameKind::Tag>},
    {"die_timeout_tag", Tagged<NameKind::Tag>},
    {"item_tag", Tagged<NameKind::Tag>},
    {"kill_enemies_tag", Tagged<NameKind::Tag>},
    {"merge_tag", Tagged<NameKind::Tag>},
    {"merge5_tag", Tagged<NameKind::Tag>},
    {"tap_tag", Tagged<NameKind::Tag>},
    {"have", OnBoard<NameKind::Unit>},
    {"have_tag", OnBoard<NameKind::Tag>},
    {"have_type", OnBoard<NameKind::CollectionType>},
    {"no_room", BoardIsFull},
    {"cat_power", CatPower, "cat power"},
    {"cat_sleep", Counted, "cat sleep"},
    {"days_without_payments", DaysWithoutPayments},
    {"dq_complete", Counted},
    {"event_points", EventPoints},
    {"heal", Amount},
    {"heal_all", Once, "heal"},
    {"heal_field", Counted, "heal field"},
    {"heal_field_by_merge", Counted, "heal field"},
    {"level", Level},
    {"money_cap", MoneyCap, "money cap"},
    {"points", Amount},
    {"quest_info", QuestInfo, "quest info"},
    {"quests_complete", QuestsComplete},
    {"resource_count", ResourceCount},
    {"reveal", Reveal},
    {"unlock_key_clouds", KeyCloudReveal, "key cloud reveal"},
};

// Compares the whole code, case included. The result points into the constant table and stays
// valid.
const AimKind* FindKind(std::string_view code) {
    const auto* kind = std::ranges::find(kinds, code, &AimKind::code);
    return kind == std::end(kinds) ? nullptr : kind;
}

} // namespace

// The reader has to run first, since it creates the record that the rest fills in. An unknown code
// gives null and is not reported here; that is left to the caller.
std::shared_ptr<const QuestAim> LoadQuestAim(const RecordReader& row, const QuestMarks& marks) {
    const std::string code = row.Text(CODE);
    const AimKind* kind = FindKind(code);
    if (!kind) return nullptr;
    const AimPointer aim = kind->read(row);
    aim->Name = row.Text(NAME);
    aim->Code = code;
    aim->LogName = kind->name;
    aim->Description = row.TextKey(DESCRIPTION);
    aim->Image = row.Image(IMAGE);
    const std::string markName = row.Text(MARK);
    // An unknown mark does not cost the aim: it is returned without a pointer, and only a check of
    // the tables hears of it.
    if (const auto mark = marks.find(markName); mark != marks.end()) {
        aim->Mark = mark->second;
    } else if (!IsNothing(markName)) {
        NoteFault("mark \"" + markName + "\" does not exist");
    }
    aim->Counter = row.Text(COUNTER);
    // Kinds are told apart by their reader. The two that read no cells of their own, used by
    // "heal_all" and "no_room", also leave `UseCounter` empty, whatever the row says.
    const bool takesCounter = kind->read != Once && kind->read != BoardIsFull;
    if (takesCounter) aim->UseCounter = row.Text(USE_COUNTER);
    return aim;
}

bool IsAimCode(std::string_view code) {
    return FindKind(code) != nullptr;
}

} // namespace Purrfold
