// Reads the members of an enum from cells, and names them. An enum takes part by listing its names beside it:
//
//   constexpr auto EnumNames(Rarity) {
//       return std::to_array<EnumName<Rarity>>({{"COMMON", Rarity::COMMON}, {"RARE", Rarity::RARE}});
//   }
#pragma once

#include "data/formats/Cell.h"

#include <array>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

template <class Enum> struct EnumName {
    std::string_view name;
    Enum value;
};

template <class Enum>
concept NamedEnum = requires(Enum e) {
    EnumNames(e);
};

template <NamedEnum Enum> std::string_view ToString(Enum value) {
    for (const auto& [name, member] : EnumNames(value))
        if (member == value) return name;
    return "?";
}

namespace EnumParser {

// The member of that name, in any letter case; anything else is an error.
template <NamedEnum Enum> Enum Require(Cell cell) {
    const std::string wanted = UpperCase(cell.value_or(""));
    for (const auto& [name, member] : EnumNames(Enum{}))
        if (name == wanted) return member;
    throw std::invalid_argument("\"" + std::string(cell.value_or("")) +
                                "\" is none of the words allowed here");
}

// No value gives the default.
template <NamedEnum Enum> Enum Parse(Cell cell, Enum defaultValue) {
    return IsNothing(cell) ? defaultValue : Require<Enum>(cell);
}

template <NamedEnum Enum> std::vector<Enum> ParseArray(Cell cell, Enum defaultValue) {
    std::vector<Enum> members;
    if (IsNothing(cell)) return members;
    for (const std::string_view line : Lines(*cell))
        members.push_back(Parse(line, defaultValue));
    return members;
}

} // namespace EnumParser
} // namespace Purrfold
