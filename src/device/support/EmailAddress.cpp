#include "device/support/BugReport.h"

#include <algorithm>
#include <cctype>

namespace Purrfold {

namespace {

// Knows small letters only, which is why HasEmailAddress lowers the case first.
bool IsLetterOrDigit(char letter) {
    return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
}

// "cat" or "\"the cat\"", right before the "@".
bool EndsAsName(std::string_view text) {
    if (text.empty()) return false;
    constexpr std::string_view signs = "!#$%&'*+/=?^_`{|}~-";
    const char last = text.back();
    // A closing quote needs an earlier one in the text; a single quote by itself is no name.
    return IsLetterOrDigit(last) || signs.find(last) != signs.npos ||
           (last == '"' && text.find('"') < text.size() - 1);
}

// "10.0.0.1]"
bool BeginsAsNumbers(std::string_view text) {
    for (int part = 0; part < 4; ++part) {
        int number = 0;
        std::size_t digits = 0;
        for (; digits < std::min<std::size_t>(text.size(), 3) &&
               std::isdigit(static_cast<unsigned char>(text[digits]));
             ++digits)
            number = number * 10 + (text[digits] - '0');
        // The size is compared before text[digits] is read. "256." fails on the range and "1234."
        // on the missing dot, as at most three digits are taken.
        if (digits == 0 || number > 255 || digits == text.size() || text[digits] != (part < 3 ? '.' : ']'))
            return false;
        text.remove_prefix(digits + 1);
    }
    return true;
}

// "island.example"
bool BeginsAsPlace(std::string_view text) {
    if (text.starts_with('[')) return BeginsAsNumbers(text.substr(1));
    const auto dot = std::ranges::find_if_not(text, [](char c) { return IsLetterOrDigit(c) || c == '-'; });
    const std::string_view label = text.substr(0, std::size_t(dot - text.begin()));
    const std::string_view rest = text.substr(label.size());
    // "cat@island" fails for want of a dot, "cat@-island.example" for the leading dash.
    return !label.empty() && label.front() != '-' && label.back() != '-' && rest.size() > 1 &&
           rest[0] == '.' && IsLetterOrDigit(rest[1]);
}

} // namespace

bool HasEmailAddress(std::string_view typed) {
    std::string text(typed);
    std::ranges::transform(text, text.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    for (auto at = text.find('@'); at != text.npos; at = text.find('@', at + 1))
        if (EndsAsName(std::string_view(text).substr(0, at)) &&
            BeginsAsPlace(std::string_view(text).substr(at + 1)))
            return true;
    return false;
}

} // namespace Purrfold
