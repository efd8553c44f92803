/*
 * Scrambles a text by joining its UTF-16 units with those of a phrase by XOR and turning the
 * result back into UTF-8. Encode takes the phrase it is given, else the one of the settings, and
 * the two converters serve it on the way in and out.
 */
#include "device/support/StringEncoder.h"

#include "data/catalogue/GameConfig.h"
#include "engine/base/Utf8.h"

namespace Purrfold::StringEncoder {

namespace {

// In UTF-16 a letter beyond the first plane is a pair of halves, with ten of its bits in each.
constexpr char32_t highHalves = 0xd800, lowHalves = 0xdc00, halves = 0x400, secondPlane = 0x10000,
                   lastLetter = 0x10ffff;

bool IsHighHalf(char32_t unit) {
    return unit >= highHalves && unit < highHalves + halves;
}
bool IsLowHalf(char32_t unit) {
    return unit >= lowHalves && unit < lowHalves + halves;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    while (!text.empty()) {
        const char32_t letter = TakeLetter(text);
        // U+1F431 lies 0xF431 above the start of the second plane and becomes 0xD83D and 0xDC31.
        // The low half needs no subtraction, as 0x10000 is a multiple of 0x400.
        if (IsHighHalf(letter) || IsLowHalf(letter) || letter > lastLetter)
            units += char16_t(NoLetter);
        else if (letter < secondPlane)
            units += char16_t(letter);
        else
            units += {char16_t(highHalves + (letter - secondPlane) / halves),
                      char16_t(lowHalves + letter % halves)};
    }
    return units;
}

std::string FromUtf16(const std::u16string& units) {
    std::u32string letters;
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t letter = units[i];
        // The bound is checked before the next unit is read, and ++i skips the low half that was
        // used. A half without its partner is no letter and is replaced.
        if (IsHighHalf(letter) && i + 1 < units.size() && IsLowHalf(units[i + 1]))
            letter = secondPlane + (letter - highHalves) * halves + (units[++i] - lowHalves);
        else if (IsHighHalf(letter) || IsLowHalf(letter))
            letter = NoLetter;
        letters += letter;
    }
    return ToUtf8(letters);
}

} // namespace

std::string Encode(std::string_view text, std::string_view codingPhrase) {
    if (text.empty()) return {};
    if (codingPhrase.empty()) codingPhrase = GameConfig::Instance().CodingPhrase;
    if (codingPhrase.empty()) return std::string(text);
    const std::u16string phrase = ToUtf16(codingPhrase);
    std::u16string units = ToUtf16(text);
    // A short phrase starts over: with three units, unit 3 of the text meets unit 0 of the phrase
    // again. The phrase is not empty here, so the remainder is defined.
    for (std::size_t i = 0; i < units.size(); ++i)
        units[i] ^= phrase[i % phrase.size()];
    return FromUtf16(units);
}

} // namespace Purrfold::StringEncoder
