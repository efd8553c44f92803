/*
 * Changes single cells in a board's text while leaving its other lines as they are. The text is
 * held as lines; sections start at a "[name]" line and run to the next line that begins with a
 * bracket. SetCell splits the words of a cell into land, state and thing, finds or adds a letter
 * for each, and writes these into three maps at the same place. If a step fails, the whole text
 * goes back to what it was before.
 */
#include "workbench/BoardSource.h"

#include "data/formats/Cell.h"

#include <algorithm>
#include <charconv>

namespace Purrfold {

namespace {

constexpr std::pair<std::string_view, char> landLetters[] = {{"grass", '.'}, {"meadow", '\''}, {"sand", ','},
                                                             {"stone", ':'}, {"snow", '*'},    {"dusk", ';'},
                                                             {"plum", '"'}};

constexpr std::string_view capitals = "ABCDEFGHIJKLMNOPQRSTUVWXYZ", small = "abcdefghijklmnopqrstuvwxyz";

// Cuts at the first mark, so later ones stay in the second half. Without a mark the whole text is
// the first half and the second is empty.
std::pair<std::string, std::string> CutAt(const std::string& text, std::string_view mark) {
    const auto at = text.find(mark);
    if (at == text.npos) return {text, {}};
    return {text.substr(0, at), text.substr(at + mark.size())};
}

std::string Trimmed(std::string_view text) {
    while (text.starts_with(' '))
        text.remove_prefix(1);
    while (text.ends_with(' '))
        text.remove_suffix(1);
    return std::string(text);
}

// "54" of "d54", when that is all.
int OnlyDeadCount(const std::string& flags) {
    // `flags` must not be empty, since reading starts at its second character; SetCell turns empty
    // ones away beforehand. "d54b" gives 0, because something is left after the number.
    int count = 0;
    const char* end = flags.data() + flags.size();
    const auto read = std::from_chars(flags.data() + 1, end, count);
    return flags[0] == 'd' && read.ec == std::errc() && read.ptr == end ? count : 0;
}

} // namespace

BoardSource::BoardSource(std::string_view text) {
    for (const std::string_view line : Split(text, '\n'))
        _lines.emplace_back(line);
}

std::string BoardSource::Text() const {
    std::string text;
    // The line break goes before each line but the first, so none is added at the end.
    for (const std::string& line : _lines)
        text += (&line == &_lines.front() ? "" : "\n") + line;
    return text;
}

BoardSource::Lines::iterator BoardSource::Section(std::string_view name) {
    // The header must be the whole line. The iterator is good until a line is inserted, which is
    // why Write looks its section up again after LetterFor.
    const auto found = std::ranges::find(_lines, "[" + std::string(name) + "]");
    return found == _lines.end() ? found : found + 1;
}

std::string BoardSource::Setting(std::string_view section, std::string_view key) {
    for (auto line = Section(section); line != _lines.end() && !line->starts_with('['); ++line)
        if (const auto [name, value] = CutAt(*line, "="); Trimmed(name) == key) return Trimmed(value);
    return {};
}

// Gives the letter that already stands for the meaning, or enters the first unused one in the
// legend. With "a = yarn_1" and "b = yarn_2" there, "yarn_3" gets 'c', and its line goes in right
// after that of 'b'.
Result<char> BoardSource::LetterFor(const std::string& prefix, const std::string& meaning,
                                    std::string_view letters) {
    const auto legend = Section("legend");
    if (legend == _lines.end()) return Failure{"this board has no legend"};
    auto last = legend;
    std::string free(letters);
    for (auto line = legend; line != _lines.end() && !line->starts_with('['); ++line) {
        const auto [name, value] = CutAt(*line, " = ");
        // A name has to be the prefix and one character more. With an empty prefix this passes
        // over "state A", so things and states may use the same letter.
        if (value.empty() || !name.starts_with(prefix) || name.size() != prefix.size() + 1) continue;
        last = line + 1;
        if (value == meaning) return name.back();
        std::erase(free, name.back());
    }
    if (free.empty()) return Failure{"the legend is full"};
    _lines.insert(last, prefix + free.front() + " = " + meaning);
    return free.front();
}

Result<Done> BoardSource::Write(std::string_view map, CellCoords cell, char letter) {
    auto line = Section(map);
    for (int row = 0; line != _lines.end() && !line->starts_with('['); ++line) {
        // Rows are the lines that start with a bar; others in the section aren't counted.
        if (!line->starts_with('|') || row++ < cell.Y) continue;
        const std::size_t place = std::size_t(cell.X) + 1;
        // The first bar moves columns by one: in "|..a|" column 2 is the 'a' at index 3, and
        // column 3 meets the closing bar and fails.
        if (cell.X < 0 || place >= line->size() || (*line)[place] == '|') break;
        (*line)[place] = letter;
        return Done{};
    }
    return Failure{"the map [" + std::string(map) + "] has no such cell"};
}

Result<Done> BoardSource::SetCell(CellCoords cell, const std::string& words) {
    // LetterFor may have added to the legend before a later step fails, so the copy is needed to
    // undo that as well.
    const BoardSource before = *this;
    char land = ' ', state = ' ', thing = ' ';
    if (words != "-") {
        auto [terrain, rest] = CutAt(words, "-");
        auto [flags, item] = CutAt(rest, "-");
        const auto known = std::ranges::find(landLetters, terrain, &std::pair<std::string_view, char>::first);
        if (known == std::end(landLetters)) return Failure{"there is no land \"" + terrain + "\""};
        land = known->second;
        // What follows the first 'k' is an item that this one opens: "grass-akbox_1-yarn_1" leaves
        // the flags "a" and the thing "yarn_1 opens box_1". Flags that begin with 'k' are left
        // empty and fail below.
        if (const auto key = flags.find('k'); key != flags.npos) {
            item += " opens " + flags.substr(key + 1);
            flags.resize(key);
        }
        if (flags.empty()) return Failure{"\"" + words + "\" says nothing of the ground"};

        int strength = std::atoi(Setting("level", "strength").c_str());
        if (strength < 1) strength = 1;
        const int dead = OnlyDeadCount(flags);
        // A dead count that is a multiple of the level's strength, up to nine times, is written as
        // a digit. With strength 6, "d54" becomes '9'; with strength 5 it doesn't divide and gets
        // a letter from the legend.
        const auto mark = flags == "a" ? Result<char>('.')
                          : dead > 0 && dead % strength == 0 && dead / strength < 10
                              ? Result<char>(char('0' + dead / strength))
                              : LetterFor("state ", flags, capitals);
        const auto sign = item.empty() ? Result<char>('.')
                                       : LetterFor("", item, std::string(small) + std::string(capitals));
        for (const auto* letter : {&mark, &sign})
            if (!*letter) return *this = before, Failure{letter->Reason()};
        state = *mark;
        thing = *sign;
    }
    for (const auto& [map, letter] :
         {std::pair("land", land), std::pair("state", state), std::pair("things", thing)})
        if (auto written = Write(map, cell, letter); !written) return *this = before, written;
    return Done{};
}

} // namespace Purrfold
