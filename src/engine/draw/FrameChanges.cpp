/*
 * Finds what differs from the last frame by keeping one sum for each square tile of the window,
 * mixed from the triangles that touch it. Tiles whose sums differ are gathered into a few
 * rectangles, and the frame is written again with only the triangles that reach into them. The
 * order of steps matters: the new sums are compared with the old ones before they take their
 * place, and the triangle bounds noted while summing are read again, in the same order, while
 * picking triangles. When layers are stacked, the one below has to be handled first in each frame.
 */
#include "engine/draw/FrameChanges.h"

#include "engine/draw/Pages.h"

#include <bit>
#include <cmath>

namespace Purrfold {

namespace {

using Clip = FrameGeometry::Clip;
using Corner = FrameGeometry::Corner;

constexpr int tileSize = 32;
constexpr std::size_t mostAreas = 16; // each is a pass over the frame's triangles

// The result depends on the order of the values, so the same triangles painted in another order
// count as a change. The shift folds the well mixed upper bits into the lower ones.
std::uint64_t Sum(std::uint64_t sum, std::uint64_t value) {
    sum = (sum ^ value) * 0x9e3779b97f4a7c15u;
    return sum ^ sum >> 32;
}
// Compares bits, not values: 0 and -0 count as different, which at worst paints a tile once more.
std::uint64_t Pair(float a, float b) {
    return std::uint64_t(std::bit_cast<std::uint32_t>(a)) << 32 | std::bit_cast<std::uint32_t>(b);
}
// Place, picture coordinates and colour all count, so a triangle that only fades is noticed as
// well.
std::uint64_t Add(std::uint64_t sum, const Corner& corner) {
    const std::uint64_t color = std::uint32_t(corner.r) << 24 | std::uint32_t(corner.g) << 16 |
                                std::uint32_t(corner.b) << 8 | corner.a;
    return Sum(Sum(Sum(sum, Pair(corner.x, corner.y)), Pair(corner.u, corner.v)), color);
}

// Areas that don't meet give a width or height of 0, not a negative one: 0 to 32 and 40 to 50
// would give 32 - 40 = -8. IsEmpty relies on this, as it tests for exactly 0.
Clip Intersect(const Clip& a, const Clip& b) {
    const int x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    return {x, y, std::max(0, std::min(a.x + a.width, b.x + b.width) - x),
            std::max(0, std::min(a.y + a.height, b.y + b.height) - y)};
}
// The smallest rectangle around both, with whatever lies between them.
Clip Unite(const Clip& a, const Clip& b) {
    const int x = std::min(a.x, b.x), y = std::min(a.y, b.y);
    return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}
bool IsEmpty(const Clip& clip) {
    return clip.width == 0 || clip.height == 0;
}

Clip TriangleArea(const Corner& a, const Corner& b, const Corner& c) {
    // Far outside the window exact places don't matter, but they may be too large for an int.
    const auto whole = [](float value) { return int(std::clamp(value, -1e6f, 1e6f)); };
    // One more pixel on each side: corners from 10.2 to 20.7 give 9 to 22, a width of 13.
    const int left = whole(std::floor(std::min({a.x, b.x, c.x}))) - 1;
    const int top = whole(std::floor(std::min({a.y, b.y, c.y}))) - 1;
    return {left, top, whole(std::ceil(std::max({a.x, b.x, c.x}))) + 1 - left,
            whole(std::ceil(std::max({a.y, b.y, c.y}))) + 1 - top};
}

} // namespace

// Returns the object's own frame, which the next call overwrites. An unchanged picture gives no
// batches at all.
const FrameGeometry& FrameChanges::Since(const FrameGeometry& frame, Batches batches,
                                         const FrameChanges* below, const Pages& pages) {
    // Has to be found out before _changed takes the new size and colour. Forget empties _tiles,
    // which leads here as well.
    const bool isNewPicture = _tiles.empty() || frame.width != _changed.width ||
                              frame.height != _changed.height || !(frame.background == _changed.background);
    _changed.width = frame.width;
    _changed.height = frame.height;
    _changed.background = frame.background;
    // Rounded up, so that a partial tile at the edge counts: 1000 pixels need 32 columns, though
    // the last is only 8 wide.
    _columns = (frame.width + tileSize - 1) / tileSize;
    _rows = (frame.height + tileSize - 1) / tileSize;
    // Starting from the sums of the layer below carries its changes upward: a tile that changed
    // there differs here too. That layer must already have handled this frame at the same size, so
    // that its _tiles are the new ones.
    if (below)
        _sums = below->_tiles;
    else
        _sums.assign(std::size_t(_columns * _rows), 1);
    Compare(frame, batches, pages);
    _areas.clear();
    if (isNewPicture)
        _areas.push_back({0, 0, frame.width, frame.height});
    else
        FindAreas();
    // Only now, after the comparison, do the new sums become those of the last frame.
    _tiles.swap(_sums);
    KeepTouched(frame, batches);
    return _changed;
}

// Each run of changed tiles within a row becomes one area; AddArea then joins runs, also across
// rows.
void FrameChanges::FindAreas() {
    for (int row = 0; row < _rows; ++row)
        for (int column = 0; column < _columns; ++column) {
            // The test for the last column comes before the read, so a run ends at the window's
            // edge and doesn't go on in the next row.
            const auto differs = [&](int at) {
                const auto tile = std::size_t(row * _columns + at);
                return at < _columns && _tiles[tile] != _sums[tile];
            };
            int end = column;
            while (differs(end))
                ++end;
            if (end == column) continue;
            // Cut to the window: in a width of 1000 the tile from 992 to 1024 keeps 8 pixels.
            AddArea(Intersect({column * tileSize, row * tileSize, (end - column) * tileSize, tileSize},
                              {0, 0, _changed.width, _changed.height}));
            // The tile at the end is known to be unchanged, so the loop's own step may skip it.
            column = end;
        }
}

void FrameChanges::Compare(const FrameGeometry& frame, Batches batches, const Pages& pages) {
    _bounds.clear();
    for (const FrameGeometry::Batch& batch : batches) {
        if (batch.page == FrameGeometry::Background) continue;
        // The page's version is mixed in, so new content on a page repaints its tiles even if no
        // corner moved.
        const std::uint64_t page = Sum(std::uint64_t(batch.page), pages.Version(batch.page));
        const Corner* corners = &frame.corners[std::size_t(batch.firstCorner)];
        for (int at = batch.firstIndex; at < batch.firstIndex + batch.indices; at += 3) {
            const int* index = &frame.indices[std::size_t(at)];
            const Corner &a = corners[index[0]], &b = corners[index[1]], &c = corners[index[2]];
            const Clip whole = TriangleArea(a, b, c);
            // Stored even when empty, because KeepTouched finds bounds by counting triangles. Both
            // skip the same background batches and must go on doing so.
            const Clip bounds = _bounds.emplace_back(Intersect(whole, batch.clip));
            if (IsEmpty(bounds)) continue;
            std::uint64_t sum = Add(Add(Add(page, a), b), c);
            // A clip that cuts nothing off isn't summed, so it may move without repainting the
            // triangles inside it.
            if (bounds != whole) // what the clip leaves of it counts, too
                sum = Sum(Sum(sum, Pair(float(bounds.x), float(bounds.y))),
                          Pair(float(bounds.width), float(bounds.height)));
            // The last pixel decides, not the one after it: from 30 with a width of 5 the pixels
            // are 30 to 34, in tiles 0 and 1. A triangle ending at 31 stays in tile 0.
            const int right = std::min((bounds.x + bounds.width - 1) / tileSize, _columns - 1);
            const int low = std::min((bounds.y + bounds.height - 1) / tileSize, _rows - 1);
            for (int row = std::max(bounds.y, 0) / tileSize; row <= low; ++row)
                for (int column = std::max(bounds.x, 0) / tileSize; column <= right; ++column) {
                    std::uint64_t& tile = _sums[std::size_t(row * _columns + column)];
                    tile = Sum(tile, sum);
                }
        }
    }
}

// Joins the area that grows least by it, unless a new one costs less.
void FrameChanges::AddArea(const Clip& area) {
    const auto size = [](const Clip& clip) { return clip.width * clip.height; };
    Clip* best = nullptr;
    int least = 0;
    for (Clip& known : _areas) {
        // Pixels that would be painted needlessly. Two tiles on top of each other cost 2048 - 1024
        // - 1024 = 0; with one tile between them it is 1024. Overlapping areas can give less than
        // 0.
        const int growth = size(Unite(known, area)) - size(known) - size(area);
        if (!best || growth < least) {
            best = &known;
            least = growth;
        }
    }
    constexpr int worthAnArea = 6 * tileSize * tileSize;
    // Up to 6 tiles of waste, 6144 pixels, are accepted to save a pass. Once there are 16 areas,
    // joining is the only choice, whatever it costs.
    if (best && (least < worthAnArea || _areas.size() == mostAreas))
        *best = Unite(*best, area);
    else
        _areas.push_back(area);
}

void FrameChanges::KeepTouched(const FrameGeometry& frame, Batches batches) {
    _changed.batches.clear();
    _changed.indices.clear();
    if (_areas.empty()) return;
    // All corners are copied, also unused ones, so that the indices and each batch's first corner
    // stay right without being renumbered.
    _changed.corners = frame.corners;
    for (const Clip& area : _areas) {
        // Each area starts with its own background, so old pixels are covered before its triangles
        // are painted in their usual order.
        _changed.batches.push_back({FrameGeometry::Background, area, 0, 0, 0, 0});
        // Counts through all batches and starts again for each area, in step with _bounds.
        std::size_t triangle = 0;
        for (const FrameGeometry::Batch& batch : batches) {
            if (batch.page == FrameGeometry::Background) continue;
            FrameGeometry::Batch part = batch;
            part.clip = Intersect(batch.clip, area);
            part.firstIndex = int(_changed.indices.size());
            // The counter must move on for triangles that are left out as well, or the later ones
            // would be tested against the wrong bounds.
            for (int at = batch.firstIndex; at < batch.firstIndex + batch.indices; at += 3)
                if (!IsEmpty(Intersect(_bounds[triangle++], area)))
                    _changed.indices.insert(_changed.indices.end(), &frame.indices[std::size_t(at)],
                                            &frame.indices[std::size_t(at)] + 3);
            part.indices = int(_changed.indices.size()) - part.firstIndex;
            if (part.indices > 0) _changed.batches.push_back(part);
        }
    }
}

} // namespace Purrfold
