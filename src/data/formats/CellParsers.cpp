/*
 * Converts single cells into numbers, ranges, dates, colours, lists and catalogue records. Most
 * parsers first ask IsNothing and give the default or an empty result; any other text then has to
 * fit as a whole, or std::invalid_argument is thrown. Lists mostly go through ParseLines, which
 * calls the parser of one element for each line. Parsers differ on a missing cell: those that use
 * Required throw, the others treat it as no value. Several parsers also hand the names they meet
 * to ExpectName.
 */
#include "data/formats/CellParsers.h"

#include "data/DataReport.h"
#include "data/formats/CatalogueLookups.h"
#include "data/formats/ConditionParser.h"
#include "data/formats/MergeResultData.h"
#include "data/formats/RewardData.h"
#include "data/rewards/ComboResultData.h"
#include "engine/base/GameContext.h"
#include "engine/draw/Sprites.h"

#include <charconv>
#include <chrono>
#include <stdexcept>

namespace Purrfold {

namespace {

[[noreturn]] void Refuse(std::string_view text, const char* wanted) {
    throw std::invalid_argument("\"" + std::string(text) + "\" is not " + wanted);
}

// Keeps a row that is too short apart from a cell left empty: only the first throws here, while ""
// and "-" go on to the caller.
std::string_view Required(Cell cell) {
    if (!cell) throw std::invalid_argument("the row is too short: the cell is missing");
    return *cell;
}

// White space around and a leading "+" are allowed.
std::string_view NumberPart(std::string_view text) {
    text = Trim(text);
    // std::from_chars takes no leading "+", so it is cut off. In "+-5" it stays, so that the
    // conversion fails instead of reading -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    return text;
}

template <class Integer> Integer ToInteger(std::string_view text) {
    const std::string_view digits = NumberPart(text);
    Integer value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (error == std::errc::result_out_of_range) Refuse(text, "a number of this size");
    // std::from_chars is content with a number at the start: for "12x" it gives 12 and stops at
    // the "x". Only the comparison with the end refuses such a text, and "3.5" as well.
    if (error != std::errc() || end != digits.data() + digits.size()) Refuse(text, "a whole number");
    return value;
}

double ToDouble(std::string_view text, std::chars_format format = std::chars_format::general) {
    // A comma is a decimal point, never a mark for thousands: "12,5" is 12.5, "1,000" is 1, and
    // "1,000.5" is refused for its two points.
    const std::string digits = ReplaceAll(NumberPart(text), ",", ".");
    double value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, format);
    // std::from_chars would read these words as numbers. No ordinary number holds an "i" or "n",
    // so any such letter is enough to refuse the text.
    const bool isWord = digits.find_first_of("iInN") != digits.npos; // "inf", "nan"
    if (error != std::errc() || end != digits.data() + digits.size() || isWord) Refuse(text, "a number");
    return value;
}

template <class Integer> Integer ParseInteger(std::string_view text, Integer defaultValue) {
    return IsNothing(text) ? defaultValue : ToInteger<Integer>(text);
}

template <class Integer> Range<Integer> ParseIntegerRange(std::string_view text, Integer defaultValue) {
    if (IsNothing(text)) return defaultValue;
    // "3-7" gives 3 to 7, and "5" gives 5 to 5. As every minus separates, "-5" has an empty first
    // end and is refused: the ends cannot be negative.
    const auto ends = Split(text, '-');
    const Integer min = ToInteger<Integer>(ends[0]);
    return {min, ends.size() == 2 ? ToInteger<Integer>(ends[1]) : min};
}

template <class Real> Range<Real> ParseRealRange(std::string_view text, Real defaultValue) {
    if (IsNothing(text)) return defaultValue;
    const auto ends = Split(text, '-');
    // Unlike in integer ranges, an end left empty takes the default: "2-" with the default 10
    // gives 2 to 10, and "-0.5" with the default 0 gives 0 to 0.5.
    const auto end = [&](std::string_view part) {
        return IsNothing(part) ? defaultValue : Real(ToDouble(part));
    };
    const Real min = end(ends[0]);
    return {min, ends.size() == 2 ? end(ends[1]) : min};
}

// One element a line; no value is an empty list.
template <class Parse> auto ParseLines(Cell cell, Parse parse) {
    std::vector<decltype(parse(std::string_view()))> list;
    const std::string_view text = Required(cell);
    if (IsNothing(text)) return list;
    // Empty lines are gone before parsing, so an element's index need not be its line in the cell.
    // A "-" among other lines does reach the parser, which decides what it means.
    for (const std::string_view line : Lines(text))
        list.push_back(parse(line));
    return list;
}

template <class Key, class Value>
void AddOnce(std::map<Key, Value>& map, Key key, Value value, std::string_view line) {
    // A map would silently keep the first of two equal keys, so a repeated one is an error. The
    // message quotes the line, as the key may have been moved from by then.
    if (!map.emplace(std::move(key), std::move(value)).second)
        throw std::invalid_argument("\"" + std::string(line) + "\" names a key again");
}

} // namespace

bool BoolParser::Parse(Cell cell, bool defaultValue) {
    if (IsNothing(cell)) return defaultValue;
    const std::string word = LowerCase(*cell);
    // Upper and lower case are alike, but white space is allowed only around "true". No text
    // throws: an unknown word is false, whatever the default.
    return word == "on" || word == "enabled" || word == "enable" || word == "1" || Trim(word) == "true";
}

int IntegerParser::Parse(Cell cell, int defaultValue) {
    // A missing cell gives 0 and not the default, which is for "" and "-" only.
    return cell ? ParseInteger<int>(*cell, defaultValue) : 0;
}
IntRange IntegerParser::ParseRange(Cell cell, int defaultValue) {
    return ParseIntegerRange<int>(Required(cell), defaultValue);
}
std::vector<int> IntegerParser::ParseArray(Cell cell) {
    // A "-" between other lines holds its place as 0: the lines "3", "-" and "5" give 3, 0 and 5.
    return ParseLines(cell, [](std::string_view line) { return ParseInteger<int>(line, 0); });
}

std::int64_t LongParser::Parse(Cell cell, std::int64_t defaultValue) {
    // Here a missing cell counts as an empty one and gives the default, so a short row is no error
    // for any parser of this group.
    return ParseInteger<std::int64_t>(cell.value_or(""), defaultValue);
}
LongRange LongParser::ParseRange(Cell cell, std::int64_t defaultValue) {
    return ParseIntegerRange<std::int64_t>(cell.value_or(""), defaultValue);
}
std::vector<std::int64_t> LongParser::ParseArray(Cell cell) {
    return ParseLines(cell.value_or(""),
                      [](std::string_view line) { return ParseInteger<std::int64_t>(line, 0); });
}

float FloatParser::Parse(Cell cell, float defaultValue) {
    return float(DoubleParser::Parse(cell, defaultValue));
}
FloatRange FloatParser::ParseRange(Cell cell, float defaultValue) {
    return ParseRealRange<float>(Required(cell), defaultValue);
}
std::vector<float> FloatParser::ParseArray(Cell cell) {
    return ParseLines(cell, [](std::string_view line) { return Parse(line, 0); });
}

double DoubleParser::Parse(Cell cell, double defaultValue) {
    // Required runs first and throws for a missing cell, so the cell may be read without another
    // test.
    return IsNothing(Required(cell)) ? defaultValue : ToDouble(*cell);
}
DoubleRange DoubleParser::ParseRange(Cell cell, double defaultValue) {
    return ParseRealRange<double>(Required(cell), defaultValue);
}
std::vector<double> DoubleParser::ParseArray(Cell cell) {
    return ParseLines(cell, [](std::string_view line) { return Parse(line, 0); });
}

double DecimalParser::Parse(Cell cell, double defaultValue) {
    return IsNothing(Required(cell)) ? defaultValue : ToDouble(*cell, std::chars_format::fixed);
}
std::vector<double> DecimalParser::ParseArray(Cell cell) {
    return ParseLines(cell, [](std::string_view line) { return Parse(line, 0); });
}

std::string StringParser::Parse(Cell cell) {
    // A missing cell gives the empty text, while ParseArray throws for it.
    return IsNothing(cell) ? "" : std::string(*cell);
}
std::vector<std::string> StringParser::ParseArray(Cell cell) {
    return ParseLines(cell, [](std::string_view line) { return std::string(line); });
}

std::map<std::string, int> StringParser::ParseStringToInt(Cell cell, int defaultValue) {
    std::map<std::string, int> map;
    for (const std::string& line : ParseArray(cell)) {
        const auto pieces = Split(line, ':');
        // "name" alone takes the default, but "name:" throws, since the empty text behind the
        // colon is not a number.
        AddOnce(map, std::string(pieces[0]), pieces.size() < 2 ? defaultValue : ToInteger<int>(pieces[1]),
                line);
    }
    return map;
}

std::map<int, std::string> StringParser::ParseIntToString(Cell cell) {
    std::map<int, std::string> map;
    for (const std::string& line : ParseArray(cell)) {
        const auto pieces = Split(line, ':');
        // "3" alone gives the key 3 with an empty text. The key has to be a whole number.
        AddOnce(map, ToInteger<int>(pieces[0]), std::string(pieces.size() < 2 ? "" : pieces[1]), line);
    }
    return map;
}

Color StringParser::ParseColor(Cell cell) {
    constexpr Color nothing{0, 0, 0, 0};
    std::string digits(cell.value_or(""));
    // No colour text throws. Whatever does not fit gives the transparent colour, the same as no
    // value.
    if (!digits.starts_with('#')) return nothing;
    digits.erase(0, 1);
    // Short forms are brought to eight digits: "#F80" becomes "FF8800", then "FF8800FF" with full
    // opacity, which gives the bytes 255, 136, 0 and 255.
    if (digits.size() == 3 || digits.size() == 4) {
        std::string doubled;
        for (const char digit : digits)
            doubled.append(2, digit);
        digits = doubled;
    }
    if (digits.size() == 6) digits += "FF";
    std::uint32_t value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // The length needs its own test, as five or seven digits would also read as a number, with
    // every channel shifted.
    if (digits.size() != 8 || error != std::errc() || end != digits.data() + 8) return nothing;
    return Color::FromBytes(int(value >> 24), int(value >> 16 & 255), int(value >> 8 & 255),
                            int(value & 255));
}

std::vector<std::string> ListParser::Parse(Cell cell) {
    // IsNothing is not asked here, so a lone "-" stays as an element. An empty cell still gives an
    // empty list, as it has no lines.
    std::vector<std::string> list;
    for (const std::string_view line : Lines(Required(cell)))
        list.emplace_back(line);
    return list;
}

// Walks through the format one run of equal letters at a time and moves through the text
// alongside. The text must fit to its last character, and white space around it is not skipped.
std::optional<ServerTime> DateTimeParser::TryParse(std::string_view text, std::string_view format) {
    const char* at = text.data();
    const char* const end = at + text.size();
    // So many digits, not more.
    const auto number = [&](int fewest, int most, int& value) {
        value = 0;
        int digits = 0;
        for (; digits < most && at != end && *at >= '0' && *at <= '9'; ++digits)
            value = value * 10 + (*at++ - '0');
        return digits >= fewest;
    };
    // Parts that the format does not name keep these values, so a format with only a day and a
    // month would mean the year 1.
    int day = 1, month = 1, year = 1, hour = 0, minute = 0, second = 0;
    while (!format.empty()) {
        const std::size_t length = std::min(format.find_first_not_of(format[0]), format.size());
        const char letter = format[0];
        format.remove_prefix(length);
        int* part = letter == 'd'   ? &day
                    : letter == 'M' ? &month
                    : letter == 'y' ? &year
                    : letter == 'H' ? &hour
                    : letter == 'm' ? &minute
                    : letter == 's' ? &second
                                    : nullptr;
        if (part) {
            // A single letter takes one or two digits, a longer run exactly its own length.
            // "d.M.yyyy" fits "5.12.2024" and "05.12.2024", but not "5.12.24".
            if (!number(int(length), length == 1 ? 2 : int(length), *part)) return std::nullopt;
        } else {
            for (std::size_t i = 0; i < length; ++i)
                if (at == end || *at++ != letter) return std::nullopt;
        }
    }
    using namespace std::chrono;
    const year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                              std::chrono::day(unsigned(day))};
    // The digits alone allow a 31.4. or an hour of 99; such values are refused here, and so is any
    // text left over.
    if (at != end || year < 1 || !date.ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
    // Days are counted from 1.1.1970, so 01:00:00 on 2.1.1970 gives 1 * 86400 + 3600 = 90000
    // seconds.
    const std::int64_t days = sys_days(date).time_since_epoch().count();
    return ServerTime::FromUnixSeconds(days * 86400 + hour * 3600 + minute * 60 + second);
}

ServerTime DateTimeParser::Parse(Cell cell, std::initializer_list<std::string_view> formats) {
    if (IsNothing(cell)) return ServerTime::Never();
    for (const std::string_view format : formats)
        if (const auto time = TryParse(*cell, format)) return *time;
    Refuse(*cell, "a date");
}

const ItemData* ItemParser::Parse(Cell cell) {
    const std::string_view name = Required(cell);
    if (IsNothing(name)) return nullptr;
    // A name without a record gives nullptr just as no value does. It throws nothing, so
    // ExpectName is what gets to know of it.
    ExpectName(NameKind::Item, name);
    return FindItem(name);
}
std::vector<const ItemData*> ItemParser::ParseArray(Cell cell) {
    auto items = ParseLines(cell, [](std::string_view line) { return Parse(line); });
    // Both "-" lines and unknown names leave a nullptr, and both are removed: the list may be
    // shorter than the cell.
    std::erase(items, nullptr);
    return items;
}

MergeResultPointer MergeResultParser::Parse(Cell cell) {
    if (IsNothing(Required(cell))) return nullptr;
    return std::make_shared<MergeResultData>(ParseLines(cell, [](std::string_view line) {
        // "gem" gets the chance 100 and the weight 0, and "gem:50:2" gets 50 and 2. In "gem::2"
        // the empty chance also counts as 100.
        const auto pieces = Split(line, ':');
        return MergeResultData::Item{std::string(pieces[0]),
                                     pieces.size() < 2 ? 100 : FloatParser::Parse(pieces[1], 100),
                                     pieces.size() < 3 ? 0 : FloatParser::Parse(pieces[2], 0)};
    }));
}

std::vector<MultiStuffListItem> MultiStuffParser::ParseArray(Cell cell) {
    auto list = ParseLines(cell, [](std::string_view line) {
        if (IsNothing(line)) return MultiStuffListItem{};
        // Without a second piece the chance is 100, but a piece left empty gives 0: "box" and
        // "box:" differ. As colons separate the pieces, a condition cannot hold one itself.
        const auto pieces = Split(line, ':');
        ExpectName(NameKind::MultiStuff, pieces[0]);
        return MultiStuffListItem{std::string(pieces[0]),
                                  pieces.size() < 2 ? 100 : FloatParser::Parse(pieces[1], 0),
                                  pieces.size() < 3 ? 0 : FloatParser::Parse(pieces[2], 0),
                                  pieces.size() < 4 ? nullptr : ConditionParser::Parse(pieces[3])};
    });
    // A "-" line became an item without a name above; here it leaves the list.
    std::erase_if(list, [](const MultiStuffListItem& item) { return item.MultiStuff.empty(); });
    return list;
}

std::shared_ptr<const ComboResultData> ComboResultParser::Parse(Cell cell) {
    if (IsNothing(Required(cell))) return nullptr;
    return std::make_shared<ComboResultData>(ComboResultData{StringParser::ParseArray(cell)});
}

TextImage TextImageParser::Parse(Cell cell) {
    // The pieces below are views into this copy, so it has to live until the return.
    const std::string text = ReplaceAll(Required(cell), "\"", "");
    const auto pieces = SplitWithoutEmpty(text, ":");
    // "-" or an empty text is refused here, while ParseArray turns such a cell into an empty list.
    if (pieces.size() < 2) Refuse(text, "a sprite and a text key with \":\" between");
    ExpectName(NameKind::Sprite, pieces[0]);
    ExpectName(NameKind::Text, pieces[1]);
    // The text is stored already translated, so it keeps the language in use when the cell was
    // read.
    return {Translate(pieces[1]), Service<Sprites>().Find(pieces[0])};
}
std::vector<TextImage> TextImageParser::ParseArray(Cell cell) {
    return ParseLines(cell, [](std::string_view line) { return Parse(line); });
}

std::string VideoPlacementParser::Parse(Cell cell, std::string_view defaultValue) {
    if (!IsNothing(cell)) {
        const std::string text = LowerCase(Trim(*cell));
        // The placement only has to occur somewhere, and the whole text comes back trimmed and in
        // lower case: " Video_Chest:3" gives "video_chest:3".
        for (const std::string_view placement : {"video_chest", "video_lamp"})
            if (text.find(placement) != text.npos) return text;
    }
    return std::string(defaultValue);
}

} // namespace Purrfold
