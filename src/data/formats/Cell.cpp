/*
 * Cuts, trims and rewrites the text of cells, and turns numbers into text and back. The functions
 * that cut, and Trim, return views into the caller's text, which must outlive them; those that
 * rewrite return new strings. Letters and numbers are handled without the locale, so a table reads
 * the same on every system.
 */
#include "data/formats/Cell.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Purrfold {

namespace {

// Letters outside ASCII stay: names and words of tables are plain.
template <class Change> std::string EachLetter(std::string_view text, Change change) {
    std::string changed(text);
    std::transform(changed.begin(), changed.end(), changed.begin(), change);
    return changed;
}

template <class Number> std::string Shortest(Number value) {
    // 64 characters are more than the shortest form of any float or double takes, so the error
    // code needs no look.
    std::array<char, 64> text;
    const auto end = std::to_chars(text.data(), text.data() + text.size(), value).ptr;
    return {text.data(), end};
}

} // namespace

std::vector<std::string_view> Lines(std::string_view text) {
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        // Each break character ends a line. The "\r\n" pair thus leaves an empty piece between its
        // two characters, which the next line drops.
        const std::size_t end = std::min(text.find_first_of("\r\n"), text.size());
        if (end > 0) lines.push_back(text.substr(0, end));
        // The last line may have no break behind it; the limit keeps the cut from going past the
        // end.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

// There is one piece more than separators: "a::b" gives "a", "" and "b". Even an empty text gives
// one empty piece, so callers may read the first piece without a test.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

// The separator counts as a whole, not as a set of characters. It must not be empty, or the loop
// would never advance.
std::vector<std::string_view> SplitWithoutEmpty(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> pieces;
    while (!text.empty()) {
        const std::size_t end = std::min(text.find(separator), text.size());
        if (end > 0) pieces.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + separator.size(), text.size()));
    }
    return pieces;
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    const std::size_t first = text.find_first_not_of(characters);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(characters) - first + 1);
}

std::string UpperCase(std::string_view text) {
    return EachLetter(text, [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
}

std::string LowerCase(std::string_view text) {
    return EachLetter(text, [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
}

// What was put in is not searched again. The text to find must not be empty, or the loop would
// never end.
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view by) {
    std::string replaced;
    for (std::size_t found; (found = text.find(what)) != text.npos; text.remove_prefix(found + what.size())) {
        replaced += text.substr(0, found);
        replaced += by;
    }
    return replaced += text;
}

std::string LinesToCommas(std::string_view text) {
    // "\r\n" has to go first: replacing "\n\r" before it would tear two Windows breaks in a row
    // apart.
    std::string line = ReplaceAll(text, "\r\n", "\n");
    return ReplaceAll(ReplaceAll(line, "\n\r", "\n"), "\n", ",");
}

std::optional<int> LeadingNumber(std::string_view text) {
    int number = 0;
    // Reading stops at the first character that does not fit, so "12abc" gives 12. A leading space
    // or "+", or a number too large for int, gives nothing.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() ? std::optional(number) : std::nullopt;
}

std::optional<int> FlagNumber(std::string_view flags, char letter) {
    const auto place = flags.find(letter);
    // In "ad3c12" the letter 'a' gives 3, for 'd' is passed over, and 'c' gives 12. A minus is
    // passed over as well.
    const auto digits = place == flags.npos ? place : flags.find_first_of("0123456789", place);
    return digits == flags.npos ? std::nullopt : LeadingNumber(flags.substr(digits));
}

std::string NumberText(double value) {
    return Shortest(value);
}
// Float has its own overload because the shortest text depends on the type: 0.1f gives "0.1", but
// widened to double it would give "0.10000000149011612".
std::string NumberText(float value) {
    return Shortest(value);
}

} // namespace Purrfold
