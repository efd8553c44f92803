// Where the cells lie in the world: a cell is one unit wide and high, rows run downwards, and (0, 0) lies
// around the origin.
#pragma once

#include "data/RewardOptions.h"
#include "engine/base/Math.h"

namespace Purrfold {

// The middle of what covers these cells.
constexpr Vec2 PlaceOf(CellCoords topLeft, int width = 1, int height = 1) {
    return {float(topLeft.X) + float(width - 1) / 2, -float(topLeft.Y) - float(height - 1) / 2};
}
inline CellCoords CellAt(Vec2 world) {
    return {int(std::floor(world.x + 0.5f)), int(std::floor(0.5f - world.y))};
}

// Saved places count cells from the board's top left corner, fractions included.
constexpr Vec2 FromSaved(float x, float y) {
    return {x - 0.5f, 0.5f - y};
}
constexpr Vec2 ToSaved(Vec2 world) {
    return {world.x + 0.5f, 0.5f - world.y};
}

// In the layer "ItemsClouds": who stands in front of others is painted later.
constexpr int ItemOrder(CellCoords cell) {
    return cell.X * -10 + cell.Y * 800 - 32000;
}

} // namespace Purrfold
