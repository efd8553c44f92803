// How rare an item, cat, enemy or automerger is.
#pragma once

#include "engine/base/Math.h"

#include <string>
#include <string_view>

namespace Purrfold {

enum class Rarity { NONE, COMMON, UNCOMMON, RARE, EPIC, LEGENDARY, MYTHICAL };
using EnemyRarity = Rarity;

// "Common" to "Mythical" as written in tables; any other word is NONE.
Rarity ParseRarity(std::string_view word);

// How a rarity is shown: its colour and its name in the player's language.
struct RarityData {
    RarityData(Rarity rarity, Purrfold::Color color);

    Purrfold::Color Color;
    std::string Quality; // the translation key, such as "rarity_common"

    std::string GetRarityName() const;
    std::string ToString() const; // rich text in the rarity's colour
};

} // namespace Purrfold
