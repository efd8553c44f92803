// The cells of one record, read by position with the cell parsers. What a cell names is noted, so that a
// check of the tables finds every name that does not exist.
#pragma once

#include "data/DataReport.h"
#include "data/catalogue/CellTypes.h"
#include "data/catalogue/Rarity.h"
#include "data/formats/CellParsers.h"
#include "data/formats/EnumParser.h"
#include "data/tables/CsvTable.h"

namespace Purrfold {

class RewardChooserData;
struct RewardData;

class RecordReader {
public:
    explicit RecordReader(const TableRow& row)
        : _row(row) {}

    std::string Text(int cell) const { return _row.Text(std::size_t(cell)); }    // as written
    std::string String(int cell) const { return StringParser::Parse(At(cell)); } // "-" is empty
    std::vector<std::string> List(int cell) const { return StringParser::ParseArray(At(cell)); }
    int Int(int cell, int defaultValue = 0) const {
        return IntegerParser::Parse(_row[std::size_t(cell)], defaultValue);
    }
    int Number(int cell) const;                  // a cell that holds no number is an error
    int NumberOr(int cell, int otherwise) const; // never an error
    double Decimal(int cell) const { return DecimalParser::Parse(At(cell), 0); }
    float Float(int cell, float defaultValue = 0) const { return FloatParser::Parse(At(cell), defaultValue); }
    bool Bool(int cell, bool defaultValue = false) const;
    Purrfold::IntRange IntRange(int cell) const { return IntegerParser::ParseRange(At(cell), 0); }
    Purrfold::FloatRange FloatRange(int cell) const { return FloatParser::ParseRange(At(cell), 0); }
    Purrfold::Color Color(int cell) const; // transparent black when it is none
    Purrfold::Rarity Rarity(int cell) const;
    ServerTime Date(int cell) const { return DateTimeParser::Parse(At(cell)); }
    // With or without a time before the day.
    ServerTime Moment(int cell) const {
        return DateTimeParser::Parse(At(cell), {DateTimeParser::TimeAndDay, DateTimeParser::Day});
    }
    template <class Member> Member Enum(int cell, Member defaultValue) const {
        return EnumParser::Parse(At(cell), defaultValue);
    }
    MoneyName Currency(int cell) const;

    MoneyList Money(int cell) const;
    StuffPointer Stuff(int cell) const;
    StuffList Stuffs(int cell) const;
    // Names to be drawn from, of the kind that the column means.
    MergeResultPointer MergeResult(int cell, NameKind kind, std::string_view what = {}) const;
    ConditionPointer Condition(int cell) const;

    // Names of other records, as written. `what` is how a fault calls them.
    std::string Name(int cell, NameKind kind, std::string_view what = {}) const;
    std::vector<std::string> Names(int cell, NameKind kind, std::string_view what = {}) const;
    std::string TextKey(int cell) const { return Name(cell, NameKind::Text); }
    // The same with "-" as no name at all.
    std::string OptionalName(int cell, NameKind kind, std::string_view what = {}) const;
    std::string OptionalTextKey(int cell) const { return OptionalName(cell, NameKind::Text); }
    SpriteHolder Image(int cell) const;
    // None for no value and for a name that is no reward's.
    const RewardData* Reward(int cell) const;
    // A chooser, or the names of rewards; see RewardChooserLoader.
    const RewardChooserData* Chooser(int cell) const;
    // Items sown over empty cells, one a line; "-" is an element and stands for none.
    std::vector<std::string> SeedItems(int cell) const;

    // The number of a store preset; 0 for none.
    int Preset(int cell) const;

    const TableRow& Row() const { return _row; }

private:
    // A record may end early: what it lacks is as good as empty.
    Cell At(int cell) const { return _row[std::size_t(cell)].value_or(""); }

    const TableRow& _row;
};

// Reads a table of `Data\` record by record.
void ReadTable(std::string_view name, const std::function<void(const RecordReader&)>& read,
               HeaderRow header = HeaderRow::Skip);

// A gap that the game can live with: a warning in play, a fault while the tables are checked.
void ReportGap(const std::string& reason);
// What play passes over in silence; only a check of the tables hears of it.
void NoteFault(const std::string& reason);

} // namespace Purrfold
