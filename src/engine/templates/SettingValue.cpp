/*
 * Turns the text of a setting into numbers, switches, colours, sprites, paddings or anchors, or
 * throws a runtime_error that quotes the text. The readers for points, paddings and anchors lean
 * on ReadNumbers, which splits at spaces and checks the count; where a count within its range
 * makes no sense, they refuse it themselves. Sprites are looked up by name in the Sprites service,
 * which has to be there by then.
 */
#include "engine/templates/SettingValue.h"

#include "engine/base/GameContext.h"
#include "engine/draw/Sprites.h"
#include "engine/ui/Layouts.h"

namespace Purrfold {

std::vector<float> ReadNumbers(std::string_view text, std::size_t least, std::size_t most) {
    std::vector<float> numbers;
    const char* place = text.data();
    const char* const end = place + text.size();
    while (place != end) {
        if (*place == ' ') {
            ++place;
            continue;
        }
        float number = 0;
        const auto read = std::from_chars(place, end, number);
        // from_chars takes "inf" and "nan", hence the test for finite. A number must end at a
        // space or at the end of the text: "1,5" reads 1, stops at the comma and is refused.
        if (read.ec != std::errc{} || !std::isfinite(number) || (read.ptr != end && *read.ptr != ' '))
            throw std::runtime_error("\"" + std::string(text) + "\" is not made of numbers");
        numbers.push_back(number);
        place = read.ptr;
    }
    // Empty text gets this far with no numbers and fails here when least is 1.
    if (numbers.size() < least || numbers.size() > most)
        throw std::runtime_error("\"" + std::string(text) + "\" needs " + std::to_string(least) +
                                 (least == most ? "" : " to " + std::to_string(most)) + " numbers");
    return numbers;
}

bool SettingValue<bool>::Read(std::string_view text) {
    if (text == "yes") return true;
    if (text == "no") return false;
    throw std::runtime_error("\"" + std::string(text) + "\" is neither yes nor no");
}

Vec2 SettingValue<Vec2>::Read(std::string_view text) {
    const auto numbers = ReadNumbers(text, 1, 2);
    return {numbers.front(), numbers.back()};
}

Color SettingValue<Color>::Read(std::string_view text) {
    std::uint32_t value = 0;
    const auto read =
        std::from_chars(text.data() + (text.empty() ? 0 : 1), text.data() + text.size(), value, 16);
    // The size is tested first, so front() isn't called on empty text. Eight hex digits fit 32
    // bits, so overflow needs no test of its own, and a stray letter leaves read.ptr short of the
    // end.
    if ((text.size() != 7 && text.size() != 9) || text.front() != '#' ||
        read.ptr != text.data() + text.size())
        throw std::runtime_error("\"" + std::string(text) + "\" is no colour such as #FFCC00");
    // Without alpha the colour is opaque: FFCC00 becomes FFCC00FF, taken apart below as 255, 204,
    // 0, 255.
    if (text.size() == 7) value = value << 8 | 255;
    return Color::FromBytes(int(value >> 24), int(value >> 16 & 255), int(value >> 8 & 255),
                            int(value & 255));
}

const Sprite* SettingValue<const Sprite*>::Read(std::string_view text) {
    if (text.empty()) return nullptr;
    const auto& sprites = Service<Sprites>();
    if (const Sprite* found = sprites.Find(text)) return found;
    if (sprites.PageFiles().empty())
        return &sprites.Get(text); // without any art there is nothing to complain of
    throw std::runtime_error("there is no sprite \"" + std::string(text) + "\"");
}

Padding SettingValue<Padding>::Read(std::string_view text) {
    const auto n = ReadNumbers(text, 1, 4);
    if (n.size() == 1) return {n[0], n[0], n[0], n[0]};
    if (n.size() == 2) return {n[0], n[1], n[0], n[1]};
    if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
    // Three numbers pass ReadNumbers' range of 1 to 4 and end up here.
    throw std::runtime_error("\"" + std::string(text) + "\" needs 1, 2 or 4 numbers");
}

Anchors SettingValue<Anchors>::Read(std::string_view text) {
    struct Word {
        std::string_view word;
        Anchors anchors;
    };
    static constexpr Word words[] = {
        {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"stretch", {{0, 0}, {1, 1}}},
        {"left", {{0, 0.5f}, {0, 0.5f}}},         {"right", {{1, 0.5f}, {1, 0.5f}}},
        {"top", {{0.5f, 1}, {0.5f, 1}}},          {"bottom", {{0.5f, 0}, {0.5f, 0}}},
        {"top-left", {{0, 1}, {0, 1}}},           {"top-right", {{1, 1}, {1, 1}}},
        {"bottom-left", {{0, 0}, {0, 0}}},        {"bottom-right", {{1, 0}, {1, 0}}},
        {"top-edge", {{0, 1}, {1, 1}}},           {"bottom-edge", {{0, 0}, {1, 0}}},
        {"left-edge", {{0, 0}, {0, 1}}},          {"right-edge", {{1, 0}, {1, 1}}},
    };
    for (const Word& known : words)
        if (known.word == text) return known.anchors;
    // A misspelt word lands here too and is reported as not made of numbers.
    const auto n = ReadNumbers(text, 2, 4);
    if (n.size() == 3) throw std::runtime_error("\"" + std::string(text) + "\" needs 2 or 4 numbers");
    // Two numbers are a single point, min and max alike; four are min, then max, so "0 0 1 1"
    // equals "stretch".
    return n.size() == 2 ? Anchors{{n[0], n[1]}, {n[0], n[1]}} : Anchors{{n[0], n[1]}, {n[2], n[3]}};
}

} // namespace Purrfold
