/*
 * Gives typed access to the cells of a record and notes what looks wrong in them. An accessor
 * hands its cell to a parser or takes it as a name, and most of them then compare the result with
 * what was written. Findings go through `NoteFault`, which adds them to the `DataReport` only
 * during a check, so in play a bad cell simply yields its fallback value. `ReadTable` supplies the
 * records.
 */
#include "data/catalogue/RecordReader.h"

#include "data/formats/ConditionParser.h"
#include "data/formats/StuffParser.h"
#include "data/rewards/RewardChooserLoader.h"
#include "data/rewards/RewardLoader.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"

namespace Purrfold {

bool RecordReader::Bool(int cell, bool defaultValue) const {
    // The lower-case word serves only the note below; the value comes from the parser. So "False"
    // and "0" pass quietly, while any other word that the parser takes for false is noted.
    const std::string word = LowerCase(Text(cell));
    const bool value = BoolParser::Parse(At(cell), defaultValue);
    if (!value && !IsNothing(word) && word != "false" && word != "0")
        NoteFault("\"" + word + "\" reads as false");
    return value;
}

Color RecordReader::Color(int cell) const {
    const Purrfold::Color color = StringParser::ParseColor(At(cell));
    if (color == Purrfold::Color{0, 0, 0, 0} && !IsNothing(At(cell)))
        NoteFault("\"" + Text(cell) + "\" is no colour");
    return color;
}

Rarity RecordReader::Rarity(int cell) const {
    const auto rarity = ParseRarity(Text(cell));
    if (rarity == Purrfold::Rarity::NONE && !IsNothing(At(cell)))
        NoteFault("\"" + Text(cell) + "\" is no rarity");
    return rarity;
}

int RecordReader::Number(int cell) const {
    // `Int` alone would turn an absent number into 0, so the gap has to be caught before it.
    if (IsNothing(At(cell))) throw std::invalid_argument("a number is missing");
    return Int(cell);
}
int RecordReader::NumberOr(int cell, int otherwise) const {
    try {
        // Covers both the missing number and whatever standard exception the parser throws.
        return Number(cell);
    } catch (const std::exception&) {
        return otherwise;
    }
}
MoneyName RecordReader::Currency(int cell) const {
    return StuffMoney::ParseName(Text(cell));
}
MoneyList RecordReader::Money(int cell) const {
    return StuffParser::ParseMoney(At(cell));
}
StuffPointer RecordReader::Stuff(int cell) const {
    return StuffParser::Parse(Text(cell));
}
StuffList RecordReader::Stuffs(int cell) const {
    return StuffParser::ParseArray(At(cell));
}
ConditionPointer RecordReader::Condition(int cell) const {
    return ConditionParser::Parse(At(cell));
}

MergeResultPointer RecordReader::MergeResult(int cell, NameKind kind, std::string_view what) const {
    auto results = MergeResultParser::Parse(At(cell));
    // A cell without results gives null, which is passed on unchecked.
    if (results)
        for (const auto& item : results->List)
            ExpectName(kind, item.Result, what);
    return results;
}

std::string RecordReader::Name(int cell, NameKind kind, std::string_view what) const {
    std::string name = Text(cell);
    // The check does not alter the result: the name is returned as written, even if nothing is
    // called that.
    if (!IsNothing(name)) ExpectName(kind, name, what);
    return name;
}

std::string RecordReader::OptionalName(int cell, NameKind kind, std::string_view what) const {
    std::string name = Name(cell, kind, what);
    // Only a lone "-" is emptied, after `Name` has done its check.
    return name == "-" ? "" : name;
}

std::vector<std::string> RecordReader::Names(int cell, NameKind kind, std::string_view what) const {
    auto names = List(cell);
    for (const auto& name : names)
        ExpectName(kind, name, what);
    return names;
}

SpriteHolder RecordReader::Image(int cell) const {
    const std::string name = Name(cell, NameKind::Sprite);
    return IsNothing(name) ? SpriteHolder() : SpriteHolder(name);
}

const RewardData* RecordReader::Reward(int cell) const {
    const std::string name = Name(cell, NameKind::Reward);
    // The loader is asked only when the cell names something.
    return IsNothing(name) ? nullptr : RewardLoader::Instance().Get(name);
}

const RewardChooserData* RecordReader::Chooser(int cell) const {
    return RewardChooserLoader::Instance().Get(Name(cell, NameKind::RewardChooser));
}

std::vector<std::string> RecordReader::SeedItems(int cell) const {
    auto names = ListParser::Parse(Text(cell));
    // "-" is exempt from the check but stays in the list, since it stands for an element of its
    // own.
    for (const auto& name : names)
        if (name != "-") ExpectName(NameKind::Item, name, "finish seed");
    return names;
}

int RecordReader::Preset(int cell) const {
    const int id = Int(cell);
    // Only numbers above 0 name a preset. Others are returned unchecked, negative ones included.
    if (id > 0) ExpectName(NameKind::Preset, std::to_string(id));
    return id;
}

void ReadTable(std::string_view name, const std::function<void(const RecordReader&)>& read,
               HeaderRow header) {
    // The reader made here refers to the row and lasts only for the call, so `read` must copy what
    // it wants to keep.
    CsvTable::Load("Data\\" + std::string(name), header).ForEach([&](const TableRow& row) {
        read(RecordReader(row));
    });
}

void ReportGap(const std::string& reason) {
    // The warning is logged during a check too; the second call then adds the bare reason to the
    // report.
    LogWarning(Service<DataReport>().Placed(reason));
    NoteFault(reason);
}

void NoteFault(const std::string& reason) {
    auto& report = Service<DataReport>();
    if (report.IsChecking()) report.Add(reason);
}

} // namespace Purrfold
