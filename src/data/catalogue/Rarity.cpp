/*
 * Turns the rarity words of the tables into `Rarity` values, and these into translated, coloured
 * text. Both arrays are indexed by the enum's value, so they must keep its order and length.
 */
#include "data/catalogue/Rarity.h"

#include "data/formats/CatalogueLookups.h"

#include <array>
#include <cstdio>

namespace Purrfold {

namespace {
constexpr std::array<std::string_view, 7> words{"",     "Common",    "Uncommon", "Rare",
                                                "Epic", "Legendary", "Mythical"};
constexpr std::array<const char*, 7> keys{"none", "common",    "uncommon", "rare",
                                          "epic", "legendary", "mythical"};
} // namespace

Rarity ParseRarity(std::string_view word) {
    // Starts at 1 because the empty word at 0 only fills the place of `NONE`.
    for (std::size_t i = 1; i < words.size(); ++i)
        if (words[i] == word) return Rarity(i);
    return Rarity::NONE;
}

RarityData::RarityData(Rarity rarity, Purrfold::Color color)
    : Color(color)
    , Quality("rarity_" + std::string(keys.at(std::size_t(rarity)))) {}

std::string RarityData::GetRarityName() const {
    return Translate(Quality);
}

std::string RarityData::ToString() const {
    // Clamping keeps each part within two hex digits; 0.5 becomes 127.5, rounds to 128 and prints
    // as "80".
    const auto byte = [](float part) { return unsigned(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    // Six digits and the closing zero.
    char hex[7];
    std::snprintf(hex, sizeof hex, "%02X%02X%02X", byte(Color.r), byte(Color.g), byte(Color.b));
    return "<color=#" + std::string(hex) + ">" + GetRarityName() + "</color>";
}

} // namespace Purrfold
