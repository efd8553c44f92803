// How a reward is to be given: where, and what its conditions go by.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Purrfold {

struct AutoAddData;

enum class BubbleColor { DEFAULT = 0, PINK = 1 };

struct CellCoords {
    int X = 0, Y = 0;
    constexpr bool operator==(const CellCoords&) const = default;
};

struct RewardOptions {
    std::optional<CellCoords> Coords; // the cell that rewards start from or land near
    int Range = 100;                  // how far from it, in cells, a place is searched
    std::string Key;                  // the level whose progress conditions read; empty: the one that is open
    bool DoNotUseBubble = false;
    const AutoAddData* AutoAdd = nullptr;
    BubbleColor Color = BubbleColor::DEFAULT;
    bool UseInstantiationEffect = false;
    std::vector<std::string> RewardNames;
    std::string StoreId;
    std::string CountedSince; // a counter of the player's: conditions read it as before its last step
};

} // namespace Purrfold
