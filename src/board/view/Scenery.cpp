/*
 * Chooses decoration and sea pictures from cell coordinates alone, without stored state or a
 * random generator, so that the same board looks the same each time. Dice turns a cell and a throw
 * number into a hash; separate throws decide whether something grows, which picture it is and how
 * far it is shifted. The waves are the exception: they follow the game clock.
 */
#include "board/view/Scenery.h"

#include "data/ConditionSources.h"
#include "data/catalogue/LevelData.h"
#include "engine/draw/FrameChanges.h"
#include "engine/draw/Sprites.h"
#include "engine/time/Clocks.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace Purrfold {

namespace {

// The same number for the same cell, whatever the board.
unsigned Dice(CellCoords cell, unsigned throwNumber) {
    // Negative coordinates wrap around as unsigned, which is well defined. Changing a throw number
    // used below moves or swaps the decorations on all boards.
    unsigned value = unsigned(cell.X) * 73856093u ^ unsigned(cell.Y) * 19349663u ^ throwNumber * 83492791u;
    value = (value ^ value >> 13) * 0x5bd1e995u;
    return value ^ value >> 15;
}

using Growths = std::vector<std::string_view>;

// A name that is listed twice comes up twice as often: grass shows a tuft in 2 of 6 cases. Unknown
// terrain gets the empty list and so grows nothing.
const Growths& GrowthsOf(const std::string& terrain) {
    static const std::map<std::string, Growths, std::less<>> growths{
        {"grass",
         {"decor_tuft", "decor_tuft", "decor_flowers", "decor_clover", "decor_bells", "decor_mushrooms"}},
        {"meadow", {"decor_flowers", "decor_bells", "decor_tuft", "decor_clover"}},
        {"sand", {"decor_shell", "decor_pebbles", "decor_starfish", "decor_pebbles"}},
        {"stone", {"decor_moss", "decor_pebbles"}},
        {"snow", {"decor_snowflake", "decor_pebbles"}},
        {"dusk", {"decor_tuft", "decor_bells", "decor_mushrooms", "decor_bells"}},
        {"plum", {"decor_pebbles", "decor_shell", "decor_bells"}},
    };
    static const Growths none;
    const auto found = growths.find(terrain);
    return found == growths.end() ? none : found->second;
}

const Sprite* OneOf(const Growths& growths, CellCoords cell, unsigned percent) {
    // The empty list must be ruled out first, as the next line takes a remainder by its size. With
    // percent 38, throws 0 to 37 grow something.
    if (growths.empty() || Dice(cell, 1) % 100 >= percent) return nullptr;
    return &Service<Sprites>().Get(growths[Dice(cell, 2) % growths.size()]);
}

constexpr CellCoords aroundCell[]{{0, -1}, {1, 0}, {0, 1}, {-1, 0}};

bool HasLandAround(const Board& board, CellCoords cell) {
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            if (board.IsCell({cell.X + x, cell.Y + y})) return true;
    return false;
}

} // namespace

const Sprite* GrowthOn(const std::string& terrain, CellCoords cell) {
    return OneOf(GrowthsOf(terrain), cell, 38);
}
const Sprite* DeadGrowthOn(CellCoords cell) {
    static const Growths growths{"decor_crack", "decor_thistle", "decor_crack", "decor_dead_pebbles"};
    return OneOf(growths, cell, 46);
}

Vec2 GrowthShift(CellCoords cell) {
    // Each part runs from -0.5 to 0.49, so a growth is moved by at most 0.2 of a unit along each
    // axis.
    const auto part = [&](unsigned throwNumber) { return float(Dice(cell, throwNumber) % 100) / 100 - 0.5f; };
    return {part(3) * 0.4f, part(4) * 0.4f};
}

void ForEachShoreThing(const Board& board, const std::function<void(const Sprite&, CellCoords)>& show) {
    const auto& sprites = Service<Sprites>();
    std::set<std::pair<int, int>> seen;
    for (const CellCoords land : board.Cells())
        for (const CellCoords step : aroundCell) {
            // One cell off, so that the shore's own foam stays free.
            const CellCoords water{land.X + 2 * step.X, land.Y + 2 * step.Y};
            // A cell that touches land, even at a corner, stays free. The set keeps two shores
            // that face the same water from showing a thing there twice; the first land cell to
            // reach it decides whether it is cold.
            if (HasLandAround(board, water) || !seen.insert({water.X, water.Y}).second) continue;
            const unsigned number = Dice(water, 5) % 100;
            const TerrainData* ground = board.Terrain(land);
            const bool isCold = ground && ground->Group == "snow";
            // Throws 0 to 8 give a palm and 9 to 23 stones. On snow the low throws fall through to
            // the second case, so stones take all 24 percent.
            if (number < 9 && !isCold)
                show(sprites.Get("decor_palm"), water);
            else if (number < 24)
                show(sprites.Get("decor_foam_stones"), water);
        }
}

const Sprite& SeaSprite(std::string_view part) {
    const auto& sprites = Service<Sprites>();
    const Sprite* own =
        sprites.Find(std::string(Service<CurrentLocation>().Name()) + "_" + std::string(part));
    return own ? *own : sprites.Get(part);
}

void ForEachWave(const Rect& seen, float tile, float cell,
                 const std::function<void(Vec2 corner, float strength)>& paint) {
    const float time = CalmTime(Service<Clocks>().Game().value);
    // Two layers that slide over each other.
    const Vec2 slides[2]{Vec2{0.35f * std::sin(time * 0.23f), 0.25f * std::sin(time * 0.31f)} * cell,
                         Vec2{0.5f * std::sin(time * 0.17f + 2), 0.4f * std::cos(time * 0.21f)} * cell +
                             Vec2{tile, tile} / 2};
    for (int layer = 0; layer < 2; ++layer) {
        const Vec2 slide = slides[layer];
        // Rounding down starts at or before the edge, so no gap opens there: with tile 2, slide
        // 0.5 and an edge at 3, the first corner is floor(1.25) * 2 + 0.5 = 2.5. The tile size
        // must be above zero.
        const float left = std::floor((seen.x - slide.x) / tile),
                    bottom = std::floor((seen.y - slide.y) / tile);
        for (float x = left; x * tile + slide.x < seen.Right(); ++x)
            for (float y = bottom; y * tile + slide.y < seen.Top(); ++y)
                paint(Vec2{x, y} * tile + slide, layer == 0 ? 1 : 0.4f);
    }
}

CellCoords LandingPlace(const Board& board) {
    const auto& cells = board.Cells();
    int middle = 0;
    for (const CellCoords cell : cells)
        middle += cell.X;
    middle /= std::max(1, int(cells.size()));
    // Pairs compare by Y first, so the row with the highest Y wins, and within it the cell nearest
    // to the average column. The board needs at least one cell, since the result is dereferenced.
    return *std::ranges::max_element(
        cells, {}, [&](CellCoords cell) { return std::pair(cell.Y, -std::abs(cell.X - middle)); });
}

} // namespace Purrfold
