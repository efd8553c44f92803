// How a text that the player writes breaks into lines. Every byte of it belongs to one line, so that the
// caret has one place.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Purrfold {

struct WrittenLine {
    std::size_t begin = 0, end = 0; // without the break that ends it
};

// After spaces; a word longer than a line breaks anywhere. There is always at least one line.
using WidthOfText = std::function<float(const std::string&)>;
std::vector<WrittenLine> BreakIntoLines(const std::string& text, float width, const WidthOfText& widthOf);

// The last one that begins at or before this place.
std::size_t LineAt(const std::vector<WrittenLine>& lines, std::size_t place);

} // namespace Purrfold
