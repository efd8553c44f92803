/*
 * Turns cell text such as "money:coins:100" into shared stuff values. Parse cuts a text at its
 * first colon, looks up the word before it in a table of functions, and gives the rest to the
 * function found as a Payload, which splits it at colons and supplies defaults for fields that are
 * not reached. The three cell readers cut a cell into lines, ParseCompositeArray cuts those again
 * at commas, and all of them go through Parse. An unknown type word gives an empty pointer, while
 * an exception from a kind's function is logged and passed on to the caller.
 */
#include "data/formats/StuffParser.h"

#include "data/DataReport.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/CellParsers.h"
#include "data/formats/ConditionParser.h"
#include "data/formats/StuffKinds.h"
#include "engine/base/GameContext.h"
#include "engine/base/Log.h"
#include "engine/draw/Sprites.h"

#include <unordered_map>

namespace Purrfold {

namespace {

// The fields behind the type word. A field that is not reached has its default.
class Payload {
public:
    // The fields are views into the given text, so a Payload must not outlive the string behind
    // it. Parse makes one just for the length of a call.
    explicit Payload(std::string_view text)
        : _text(text)
        , _fields(Split(text, ':')) {}

    std::string_view Text() const { return _text; }
    std::size_t Size() const { return _fields.size(); }
    bool Has(std::size_t field) const { return field < _fields.size(); }
    // Reading past the end is allowed and gives an empty view, so a missing field and an empty one
    // look alike here. Code that must tell them apart asks Has.
    std::string_view operator[](std::size_t field) const {
        return Has(field) ? _fields[field] : std::string_view();
    }
    // For fields without a default.
    std::string_view At(std::size_t field) const {
        // Only a missing field throws. In "a::5" field 1 is there but empty, so it passes and the
        // number parser's default applies.
        if (!Has(field)) throw std::invalid_argument("\"" + std::string(_text) + "\" has too few fields");
        return _fields[field];
    }

    IntRange Count(std::size_t field) const { return IntegerParser::ParseRange((*this)[field], 1); }
    int Number(std::size_t field) const { return IntegerParser::Parse((*this)[field], 0); }
    // Chance, weight and conditions, from this field on.
    StuffOdds Odds(std::size_t field, float emptyChance = 100) const {
        // A chance that is not reached is 100, but one that is written and left empty is
        // emptyChance. With emptyChance 0, "box" has chance 100 and "box:" has chance 0. Weight
        // and conditions are the two fields after it.
        return {Has(field) ? FloatParser::Parse(_fields[field], emptyChance) : 100,
                FloatParser::Parse((*this)[field + 1], 0), ConditionParser::Parse((*this)[field + 2])};
    }
    // A name that the catalogue should know.
    std::string Name(std::size_t field, NameKind kind) const {
        // The check does not alter the name, which is returned as it is written.
        ExpectName(kind, (*this)[field]);
        return std::string((*this)[field]);
    }

private:
    std::string_view _text;
    std::vector<std::string_view> _fields;
};

using Parse = StuffPointer (*)(const Payload&);

// type:count:chance:weight:conditions
template <class Kind> StuffPointer ParseCount(const Payload& fields) {
    // Fields are counted after the type word, so "5:50" is a count of 5 with a chance of 50.
    return std::make_shared<Kind>(fields.Count(0), fields.Odds(1));
}

// type:name:count:chance:weight:conditions
template <class Kind, NameKind names> StuffPointer ParseNameCount(const Payload& fields) {
    return std::make_shared<Kind>(fields.Name(0, names), fields.Count(1), fields.Odds(2));
}

// type:name:chance:weight:conditions. Here a chance that is left empty is 0.
template <class Kind, NameKind names> StuffPointer ParseNamed(const Payload& fields) {
    return std::make_shared<Kind>(fields.Name(0, names), fields.Odds(1, 0));
}

// A number stands between count and chance, so the odds start at field 3 here and not at 2. In
// "sword:1:0:50" the chance is 50; without the 0, the 50 would be taken for that number.
StuffPointer ParseItem(const Payload& fields) {
    return std::make_shared<StuffItem>(fields.Name(0, NameKind::Item), fields.Count(1), fields.Number(2),
                                       fields.Odds(3));
}

// ParseName throws on an unknown word. Nothing in this file swallows that, so one wrong word ends
// the reading of its whole cell.
StuffPointer ParseMoney(const Payload& fields) {
    return std::make_shared<StuffMoney>(StuffMoney::ParseName(fields[0]), fields.Count(1), fields.Odds(2));
}

// The name is taken as written, with no lookup in the catalogue.
StuffPointer ParsePortal(const Payload& fields) {
    return std::make_shared<StuffPortal>(std::string(fields[0]), fields.Count(1), fields.Odds(2));
}

// There is no count field: the count is always 1 and the chance follows the name directly. The
// value carries the name from the goods record, not the text of the cell. An unknown good is
// reported and gives none, so ParseArray leaves it out.
StuffPointer ParseGood(const Payload& fields) {
    StuffOdds odds = fields.Odds(1);
    if (const auto* data = FindGoods(Trim(fields[0])))
        return std::make_shared<StuffGood>(data->Name, 1, odds);
    ReportFault("There is no good with Id [" + std::string(fields[0]) + "] found.");
    return nullptr;
}

// Conditions are read from field 2, and field 1 is passed over. The value gets no chance or weight
// from the text.
StuffPointer ParseBooster(const Payload& fields) {
    return std::make_shared<StuffBooster>(fields.Name(0, NameKind::Booster),
                                          ConditionParser::Parse(fields[2]));
}

// The name of a preset is a number: it is checked as text but stored as an int. A chance that is
// left empty is 0 here.
StuffPointer ParsePreset(const Payload& fields) {
    ExpectName(NameKind::Preset, fields[0]);
    return std::make_shared<StuffPreset>(fields.Number(0), fields.Odds(1, 0));
}

// Operation and value must both be present, or At throws; the conditions may be left out. The
// operation is written as the number of a MathType value.
StuffPointer ParseCounter(const Payload& fields) {
    const int operation = IntegerParser::Parse(fields.At(1), 0),
              value = IntegerParser::Parse(fields.At(2), 0);
    return std::make_shared<StuffCounter>(std::string(fields[0]), MathType(operation), value,
                                          ConditionParser::Parse(fields[3]));
}

// The preset number comes first and the item second. A text without the item field throws.
StuffPointer ParseSubscription(const Payload& fields) {
    ExpectName(NameKind::Preset, fields[0]);
    return std::make_shared<StuffSubscription>(fields.Number(0), ItemParser::Parse(fields.At(1)));
}

// Each field is one more id, so "a:b:c" gives three, and there is no room for odds after them.
StuffPointer ParseIsland(const Payload& fields) {
    std::vector<std::string> ids;
    for (std::size_t i = 0; i < fields.Size(); ++i)
        ids.emplace_back(fields[i]);
    return std::make_shared<StuffIsland>(std::move(ids));
}

StuffPointer ParseHint(const Payload& fields) {
    std::vector<HintData> hints;
    // Hints come in groups of three fields: a string, a text name and a sprite.
    for (std::size_t i = 0; i < fields.Size(); i += 3) {
        // The sprite of the last group may be missing, but its text may not. Five fields give two
        // hints, the second with an empty sprite field; four fields give the first hint and a
        // report, and the hints read so far are kept.
        if (!fields.Has(i + 1)) {
            ReportFault("Error in hint format: " + std::string(fields.Text()));
            break;
        }
        // A hint may do without a sprite, so the name is checked only when there is one.
        if (!IsNothing(fields[i + 2])) ExpectName(NameKind::Sprite, fields[i + 2]);
        hints.push_back({std::string(fields[i]), fields.Name(i + 1, NameKind::Text),
                         Service<Sprites>().Find(fields[i + 2])});
    }
    return std::make_shared<StuffHint>(std::move(hints));
}

// Every kind by its type word.
const std::unordered_map<std::string_view, Parse> kinds{
    {StuffBooster::TYPE, ParseBooster},
    {StuffCat::TYPE, ParseNameCount<StuffCat, NameKind::Cat>},
    {StuffChoice::TYPE, ParseNamed<StuffChoice, NameKind::Choice>},
    {StuffCounter::TYPE, ParseCounter},
    {StuffEnemy::TYPE, ParseNameCount<StuffEnemy, NameKind::Enemy>},
    {StuffEventPoint::TYPE, ParseNameCount<StuffEventPoint, NameKind::Event>},
    {StuffGood::TYPE, ParseGood},
    {StuffGroupOffer::TYPE, ParseNamed<StuffGroupOffer, NameKind::OfferGroup>},
    {StuffHeal::TYPE, ParseCount<StuffHeal>},
    {StuffHint::TYPE, ParseHint},
    {StuffIsland::TYPE, ParseIsland},
    {StuffItem::TYPE, ParseItem},
    {StuffMergePoint::TYPE, ParseCount<StuffMergePoint>},
    {StuffMoney::TYPE, ParseMoney},
    {StuffOffersShowcase::TYPE, ParseNamed<StuffOffersShowcase, NameKind::OffersShowcase>},
    {StuffPoint::TYPE, ParseCount<StuffPoint>},
    {StuffPortal::TYPE, ParsePortal},
    {StuffPreset::TYPE, ParsePreset},
    {StuffSpecialOffer::TYPE, ParseNamed<StuffSpecialOffer, NameKind::SpecialOffer>},
    {StuffStar::TYPE, ParseCount<StuffStar>},
    {StuffSubscription::TYPE, ParseSubscription},
    {StuffTimedChest::TYPE, nullptr}, // only code makes one
};

} // namespace

StuffPointer StuffParser::Parse(std::string_view text) {
    const std::size_t colon = text.find(':');
    // A type word without a colon is not looked up, so even a known word gives none when it stands
    // alone.
    const auto kind = colon == text.npos ? kinds.end() : kinds.find(text.substr(0, colon));
    // The second test catches kinds that are in the table with no function, which cannot be
    // written in a cell.
    if (kind == kinds.end() || !kind->second) {
        // Left out in play, but surely a slip of the pen.
        if (auto& report = Service<DataReport>(); report.IsChecking() && !IsNothing(text))
            report.Add("\"" + std::string(text) + "\" begins with no type word");
        return nullptr;
    }
    // Only the first colon is cut away here: "money:coins:5" leaves "coins:5", which the Payload
    // then splits.
    const std::string_view payload = text.substr(colon + 1);
    try {
        return kind->second(Payload(payload));
    } catch (const std::exception& error) {
        LogError("Error in parsing " + std::string(payload) + ": " + error.what());
        // Rethrowing keeps the original exception. ParseArray and the other readers do not catch
        // it, so a value that cannot be read stops the cell and is not just left out.
        throw;
    }
}

StuffList StuffParser::ParseArray(Cell cell) {
    StuffList list;
    if (IsNothing(cell)) return list;
    // Lines that give none are dropped, so a position in the list need not match the line number
    // in the cell.
    for (const std::string_view line : Lines(*cell))
        if (auto stuff = Parse(line)) list.push_back(std::move(stuff));
    return list;
}

MoneyList StuffParser::ParseMoney(Cell cell) {
    MoneyList list;
    if (IsNothing(cell)) return list;
    // The line lacks its type word, so it is put in front: "coins:100" is parsed as
    // "money:coins:100". The values are then copied out of their shared pointers into the list.
    for (const std::string_view line : Lines(*cell))
        if (const auto money = As<StuffMoney>(Parse("money:" + std::string(line)))) list.push_back(*money);
    return list;
}

std::vector<StuffList> StuffParser::ParseCompositeArray(Cell cell) {
    std::vector<StuffList> lists;
    if (IsNothing(cell)) return lists;
    for (const std::string_view line : Lines(*cell)) {
        // The list is added before its pieces are read, so a line keeps its place in the result
        // even when it has no pieces.
        lists.emplace_back();
        // Empty pieces between commas are skipped, but a piece that Parse does not know is stored
        // as an empty pointer. Whoever walks these lists must test each entry.
        for (const std::string_view piece : SplitWithoutEmpty(line, ","))
            lists.back().push_back(Parse(piece));
    }
    return lists;
}

} // namespace Purrfold
