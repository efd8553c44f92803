/*
 * Walks once through a UTF-8 text, letter by letter, and closes a line at a "\n" or when the next
 * letter makes it too wide. LineAt finds a caret's line in the result.
 */
#include "engine/ui/WrittenLines.h"

#include <algorithm>

namespace Purrfold {

namespace {

std::size_t NextLetter(const std::string& text, std::size_t place) {
    do
        ++place;
    while (place < text.size() && (text[place] & 0xc0) == 0x80);
    return place;
}

} // namespace

std::vector<WrittenLine> BreakIntoLines(const std::string& text, float width, const WidthOfText& widthOf) {
    std::vector<WrittenLine> lines{{}};
    std::size_t afterSpace = 0; // where this line may break
    for (std::size_t place = 0; place < text.size();) {
        WrittenLine& line = lines.back();
        const std::size_t next = NextLetter(text, place);
        if (text[place] == '\n') {
            // Has to be set before push_back, which may move the lines and leave `line` dangling.
            line.end = place;
            lines.push_back({next, next});
            afterSpace = next;
        } else if (text[place] != ' ' && place > line.begin &&
                   widthOf(text.substr(line.begin, next - line.begin)) > width) {
            // With room for three letters, "ab cd" breaks at 3, behind the space. A space from
            // before this line doesn't count, and the word itself is then cut at `place`.
            const std::size_t breaks = afterSpace > line.begin ? afterSpace : place;
            line.end = breaks;
            lines.push_back({breaks, next});
        } else {
            line.end = next;
            if (text[place] == ' ') afterSpace = next;
        }
        place = next;
    }
    return lines;
}

std::size_t LineAt(const std::vector<WrittenLine>& lines, std::size_t place) {
    const auto after = std::ranges::upper_bound(lines, place, {}, &WrittenLine::begin);
    return std::size_t(std::max<std::ptrdiff_t>(0, after - lines.begin() - 1));
}

} // namespace Purrfold
