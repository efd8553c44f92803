// What grows and lies about without a purpose: tufts, shells and mushrooms on living land, stones and palms
// off the shore. Every board has the same ones each time it is shown.
#pragma once

#include "board/Board.h"

#include <functional>

namespace Purrfold {

struct Sprite;

// Nothing on most cells.
const Sprite* GrowthOn(const std::string& terrain, CellCoords cell);
const Sprite* DeadGrowthOn(CellCoords cell); // cracks and thistles, whatever the ground
Vec2 GrowthShift(CellCoords cell);           // away from the cell's middle

// Each thing off the shore with the water cell that it stands in.
void ForEachShoreThing(const Board& board, const std::function<void(const Sprite&, CellCoords)>& show);
// A part of the sea; some boards have one of their own colour: "event_lanterns_water".
const Sprite& SeaSprite(std::string_view part);
// Waves: each tile of water in sight by its lower left corner, and how strong its layer shows.
void ForEachWave(const Rect& seen, float tile, float cell,
                 const std::function<void(Vec2 corner, float strength)>& paint);
// The land's southern end, where boats would land.
CellCoords LandingPlace(const Board& board);

} // namespace Purrfold
