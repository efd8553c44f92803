/*
 * Compiles the text of a condition into groups of small tests. Parse cuts it at "||" into groups,
 * and ParseOrElement cuts each group at "&&" into terms; there are no brackets. A term with "<",
 * "=" or ">" becomes a comparison through AddComparisons, whose class MakeComparison picks by the
 * look of the value. A term without a sign becomes a prepared test or is kept as a string. While
 * the DataReport is checking, comparisons that nothing can answer are reported too.
 */
#include "data/formats/ConditionParser.h"

#include "data/DataReport.h"
#include "data/formats/CellParsers.h"
#include "data/formats/ConditionValues.h"
#include "data/formats/PreparedConditions.h"
#include "engine/base/GameContext.h"

#include <charconv>
#include <stdexcept>

namespace Purrfold {

namespace {

struct TypedName {
    ConditionType type;
    std::string key;
};

// "user.cat_power": a type word and a key. Anything else is a counter of the player.
TypedName ParseName(std::string_view text) {
    const auto pieces = Split(text, '.');
    auto type = ConditionType::USERCOUNTER;
    if (pieces[0] == "level") type = ConditionType::LEVEL;
    if (pieces[0] == "prep") type = ConditionType::PREPARED;
    if (pieces[0] == "stat") type = ConditionType::STAT;
    if (pieces[0] == "user") type = ConditionType::USER;
    // "user.cat_power" gives USER with the key "cat_power", and "wins" gives USERCOUNTER with
    // "wins". Without a dot the whole text is the key, even if it is a type word.
    return {type, std::string(pieces.size() > 1 ? pieces[1] : text)};
}

std::optional<int> TryWholeNumber(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The text must be a number to its end. "12 days", or a number too large for int, gives
    // nothing and so ends up as a text comparison.
    return error == std::errc() && end == text.data() + text.size() ? std::optional(value) : std::nullopt;
}

// Whether anything answers to a comparison's key. Only the player has flags and tests.
template <class Condition> bool HasSource(const Condition& condition) {
    return condition.Type == ConditionType::USER && ConditionPlayerValue::GetValue(condition).has_value();
}
// For whole numbers this overload is preferred to the template. They can also be compared with
// levels, statistics and counters; a counter passes without a lookup.
bool HasSource(const IntConditionData& condition) {
    if (condition.Type == ConditionType::LEVEL)
        return ConditionLevelValue::GetValue(condition, nullptr).has_value();
    if (condition.Type == ConditionType::STAT) return ConditionStatValue::Knows(condition.Counter);
    return condition.Type != ConditionType::USER || ConditionPlayerValue::GetValue(condition).has_value();
}

template <class Condition, class Value>
std::shared_ptr<const BaseConditionData> Compare(const TypedName& name, ConditionSign sign, Value value,
                                                 bool inversion) {
    auto condition = std::make_shared<Condition>(name.type, name.key, sign, std::move(value), inversion);
    auto& report = Service<DataReport>();
    // The source is looked up only during a check. The report changes nothing in the result: the
    // condition is built and returned either way.
    if (report.IsChecking() && !HasSource(*condition))
        report.Add("nothing answers to \"" + name.key + "\" with such a value: the condition fails");
    return condition;
}

// What a value looks like decides what is compared.
std::shared_ptr<const BaseConditionData> MakeComparison(TypedName name, ConditionSign sign,
                                                        std::string_view value, bool inversion) {
    const auto& [type, key] = name;
    // The order matters, since the text comparison at the end takes anything. "5-3-2024" is the
    // 5th of March and "5" a number. A date with a space before it fits neither and becomes a
    // text.
    if (const auto date = DateTimeParser::TryParse(value, "d-M-yyyy"))
        return std::make_shared<DateConditionData>(type, key, sign, *date, inversion);
    if (const auto number = TryWholeNumber(value))
        return Compare<IntConditionData>(name, sign, *number, inversion);
    const std::string word = LowerCase(Trim(value));
    if (word == "true" || word == "false")
        return Compare<BoolConditionData>(name, sign, word == "true", inversion);
    if (type == ConditionType::USER && key == "quest_completed") ExpectName(NameKind::Quest, value);
    // The value is passed on as written; the trimmed lower-case word serves only to recognise
    // "true" and "false".
    return Compare<StringConditionData>(name, sign, std::string(value), inversion);
}

// A term with two different signs, such as ">=", makes a comparison for each, and so never holds.
bool AddComparisons(ConditionGroup& group, std::string_view term, bool inversion) {
    bool isAny = false;
    for (const auto& [letter, sign] : {std::pair("<", ConditionSign::LESSER),
                                       {"=", ConditionSign::EQUAL},
                                       {">", ConditionSign::GREATER}}) {
        if (term.find(letter) == term.npos) continue;
        // "user.cat_power>5" gives "user.cat_power" and "5". With "a>=5" the "=" cuts it into "a>"
        // and "5", and the ">" into "a" and "=5". A sign with nothing on one side leaves a single
        // piece and throws.
        const auto pieces = SplitWithoutEmpty(term, letter);
        if (pieces.size() < 2)
            throw std::invalid_argument("[ConditionParser] Can't parse signed condition with value ");
        group.push_back(MakeComparison(ParseName(pieces[0]), sign, pieces[1], inversion));
        isAny = true;
    }
    return isAny;
}

} // namespace

ConditionPointer ConditionParser::Parse(Cell cell) {
    // No condition is a nullptr rather than an empty object, so callers have to test for it.
    if (IsNothing(cell)) return nullptr;
    // Line breaks vanish without a space in their place, so a long condition may run over several
    // lines of its cell.
    const std::string text = ReplaceAll(ReplaceAll(*cell, "\r\n", ""), "\n", "");
    ConditionGroups groups;
    for (const std::string_view group : SplitWithoutEmpty(text, "||"))
        groups.push_back(ParseOrElement(group));
    return std::make_shared<ConditionCompiledData>(std::move(groups));
}

ConditionGroup ConditionParser::ParseOrElement(std::string_view text) {
    ConditionGroup group;
    for (std::string_view term : SplitWithoutEmpty(text, "&&")) {
        // The "!" must be the very first character of the term. It is cut off before the name is
        // read, and applies to every comparison made from that term.
        const bool inversion = term.starts_with('!');
        if (inversion) term.remove_prefix(1);
        if (AddComparisons(group, term, inversion)) continue;
        const auto [type, key] = ParseName(term);
        if (type != ConditionType::PREPARED) {
            ExpectName(NameKind::Condition, term);
            // The term is stored whole, with its type word, and not as the key that ParseName cut
            // out.
            group.push_back(std::make_shared<ConditionStringData>(std::string(term), inversion));
        } else if (auto test = MakePreparedCondition(key, inversion)) {
            group.push_back(std::move(test));
        } else {
            // Nothing is added to the group, so the term has no say in it, with or without a "!".
            ReportFault("[ConditionParser] no prepared condition \"" + key +
                        "\": the term counts as holding");
        }
    }
    return group;
}

} // namespace Purrfold
