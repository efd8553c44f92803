// The text that a level's grid table is made of: maps of letters and their legend, in `tools/content/boards`.
// Its form is told in `tools/content/boards.py`.
#pragma once

#include "data/RewardOptions.h"
#include "engine/base/Result.h"

#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

class BoardSource {
public:
    explicit BoardSource(std::string_view text);
    // A cell in the words of the grid table: "grass-d54-yarn_1", or "-" for water. Whatever has no letter yet
    // gets one.
    Result<Done> SetCell(CellCoords cell, const std::string& words);
    std::string Text() const;

private:
    using Lines = std::vector<std::string>;
    Lines::iterator Section(std::string_view name); // its first line, or the end
    std::string Setting(std::string_view section, std::string_view key);
    Result<char> LetterFor(const std::string& prefix, const std::string& meaning, std::string_view letters);
    Result<Done> Write(std::string_view map, CellCoords cell, char letter);

    Lines _lines;
};

} // namespace Purrfold
