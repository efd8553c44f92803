// Reads the text of a setting as the type that its component wants. Nonsense is an exception that says why.
#pragma once

#include "engine/base/Math.h"

#include <charconv>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace Purrfold {

struct Sprite;
struct Padding;

// The points of the parent that an area hangs on: "0.5 1", "0 0 1 1", or a word such as "top-left".
struct Anchors {
    Vec2 min, max;
};

// As many numbers as asked for, with spaces between.
std::vector<float> ReadNumbers(std::string_view text, std::size_t least, std::size_t most);

template <class V> struct SettingValue {
    static V Read(std::string_view text) {
        if constexpr (std::is_enum_v<V>) {
            std::string known;
            for (const auto& [word, value] : WordsOf(V{})) {
                if (word == text) return value;
                known += " " + std::string(word);
            }
            throw std::runtime_error("\"" + std::string(text) + "\" is none of:" + known);
        } else if constexpr (std::is_integral_v<V>) {
            V number{};
            const char* const end = text.data() + text.size();
            const auto read = std::from_chars(text.data(), end, number);
            if (text.empty() || read.ec != std::errc{} || read.ptr != end)
                throw std::runtime_error("\"" + std::string(text) + "\" is no whole number");
            return number;
        } else {
            static_assert(std::is_same_v<V, float>, "no setting has this type yet");
            return ReadNumbers(text, 1, 1)[0];
        }
    }
};

template <> struct SettingValue<bool> {
    static bool Read(std::string_view text); // yes, no
};
template <> struct SettingValue<std::string> {
    static std::string Read(std::string_view text) { return std::string(text); }
};
template <> struct SettingValue<Vec2> {
    static Vec2 Read(std::string_view text); // one number stands for both
};
template <> struct SettingValue<Color> {
    static Color Read(std::string_view text); // #RRGGBB, #RRGGBBAA
};
template <> struct SettingValue<const Sprite*> { static const Sprite* Read(std::string_view text); };
template <> struct SettingValue<Padding> {
    static Padding Read(std::string_view text); // one for all, or left bottom right top
};
template <> struct SettingValue<Anchors> { static Anchors Read(std::string_view text); };

} // namespace Purrfold
