/*
 * Turns JSON values into vectors and colours, and throws when a value doesn't fit, so callers need
 * a catch around it.
 */
#include "engine/draw/JsonValues.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <string>

namespace Purrfold {

Vec2 ReadVec2(const nlohmann::json& json) {
    return {json.at(0).get<float>(), json.at(1).get<float>()};
}

Color ReadColor(const nlohmann::json& json) {
    const std::string text = json.get<std::string>();
    std::uint32_t value = 0;
    const auto end = text.data() + text.size();
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
        std::from_chars(text.data() + 1, end, value, 16).ptr != end)
        throw std::invalid_argument("\"" + text + "\" is no colour such as \"#FFAA00\"");
    // Without an opacity the colour is opaque: "#FFAA00" becomes 0xFFAA00FF, so both lengths are
    // split alike below.
    if (text.size() == 7) value = value << 8 | 255;
    return Color::FromBytes(int(value >> 24), int(value >> 16 & 255), int(value >> 8 & 255),
                            int(value & 255));
}

} // namespace Purrfold
