// One cell of a table, and the conventions that all cells share: the empty text and "-" mean that no value is
// given, a list has one element a line.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

// Nothing at all when the row is too short to have the cell; most parsers take that for an error.
using Cell = std::optional<std::string_view>;

inline bool IsNothing(Cell cell) {
    return !cell || cell->empty() || *cell == "-";
}

// The lines of a text without the empty ones, whatever the line breaks.
std::vector<std::string_view> Lines(std::string_view text);
// Empty pieces stay.
std::vector<std::string_view> Split(std::string_view text, char separator);
std::vector<std::string_view> SplitWithoutEmpty(std::string_view text, std::string_view separator);
std::string_view Trim(std::string_view text, std::string_view characters = " \t\r\n\v\f");
std::string UpperCase(std::string_view text);
std::string LowerCase(std::string_view text);
std::string ReplaceAll(std::string_view text, std::string_view what, std::string_view by);
// Every line break, in any of its forms, becomes a comma: names listed in one cell.
std::string LinesToCommas(std::string_view text);
// The whole number with which a text begins.
std::optional<int> LeadingNumber(std::string_view text);
// Of a board's cell, "ad3c12": the first number from the flag's letter on, so "cg3" gives 3 to both. Nothing
// without the letter, or without a number behind it.
std::optional<int> FlagNumber(std::string_view flags, char letter);
// The shortest text that reads back as the same number: 12.5, 3.
std::string NumberText(double value);
std::string NumberText(float value);

} // namespace Purrfold
