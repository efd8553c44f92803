/*
 * Turns the cloud flags of single cells into numbered regions and finds a spot for a region's
 * sign. FormCloudRegions scans the field row by row, floods out from each clouded cell not yet
 * taken, writes the region's number to the cells reached and boxes them into a CloudRegion. All of
 * it is built anew from the field, so numbers from an earlier call need not hold afterwards.
 * FindSignPlace works on the box of one region alone.
 */
#include "board/CloudRegions.h"

#include <limits>

namespace Purrfold {

namespace {

// Only b is asked for its cloud flag, since a is the seed, which the scan has already found
// clouded.
bool IsSameCloud(const FieldState& a, const FieldState& b) {
    return b.CheckFlag(FieldStatus::CLOUD) && a.CloudPower == b.CloudPower && a.Preset == b.Preset &&
           a.KeyCloudGroup == b.KeyCloudGroup;
}

std::vector<CellCoords> Flood(const Matrix<FieldState>& cells, CellCoords seed,
                              Matrix<std::uint8_t>& isDone) {
    std::vector<CellCoords> region, open{seed};
    isDone.At(seed.X, seed.Y) = 1;
    while (!open.empty()) {
        const CellCoords cell = open.back();
        open.pop_back();
        region.push_back(cell);
        for (const CellCoords next : {CellCoords{cell.X - 1, cell.Y}, CellCoords{cell.X + 1, cell.Y},
                                      CellCoords{cell.X, cell.Y - 1}, CellCoords{cell.X, cell.Y + 1}}) {
            if (!cells.Contains(next.X, next.Y) || isDone.At(next.X, next.Y)) continue;
            if (!IsSameCloud(cells.At(seed.X, seed.Y), cells.At(next.X, next.Y))) continue;
            // Marked when pushed and not when popped, so that a cell reached from two sides enters
            // the stack once.
            isDone.At(next.X, next.Y) = 1;
            open.push_back(next);
        }
    }
    return region;
}

// Needs at least one cell, which the seed provides. Cells (3, 2), (4, 2) and (4, 3) give the
// offset (3, 2) and a matrix of 2 by 2 in which only (0, 1) is left unset.
CloudRegion MakeRegion(const FieldState& seed, const std::vector<CellCoords>& cells) {
    const auto [left, right] = std::ranges::minmax(cells, {}, &CellCoords::X);
    const auto [top, bottom] = std::ranges::minmax(cells, {}, &CellCoords::Y);
    CloudRegion region;
    region.Power = seed.CloudPower;
    region.PresetID = seed.Preset;
    region.KeyGroup = seed.KeyCloudGroup;
    region.OffsetX = left.X;
    region.OffsetY = top.Y;
    region.Matrix = Matrix<std::uint8_t>(right.X - left.X + 1, bottom.Y - top.Y + 1);
    for (const CellCoords cell : cells)
        region.Matrix.At(cell.X - left.X, cell.Y - top.Y) = 1;
    return region;
}

} // namespace

void FormCloudRegions(LevelJState& state) {
    const Matrix<FieldState>& cells = state.FieldMatrix;
    Matrix<std::uint8_t> isDone(cells.Width(), cells.Height());
    std::vector<CloudRegion> regions;
    state.CloudRegionMatrix = Matrix<int>(cells.Width(), cells.Height());
    for (int y = 0; y < cells.Height(); ++y) {
        for (int x = 0; x < cells.Width(); ++x) {
            if (isDone.At(x, y) || !cells.At(x, y).CheckFlag(FieldStatus::CLOUD)) continue;
            const auto region = Flood(cells, {x, y}, isDone);
            // The size before the push is the index that this region is about to get. Cells
            // without a cloud are not written, so their entries say nothing.
            for (const CellCoords cell : region)
                state.CloudRegionMatrix.At(cell.X, cell.Y) = int(regions.size());
            regions.push_back(MakeRegion(cells.At(x, y), region));
        }
    }
    state.CloudRegions = std::move(regions);
}

SignPlace FindSignPlace(const Matrix<std::uint8_t>& region) {
    const auto has = [&](int x, int y) { return region.Contains(x, y) && region.At(x, y) != 0; };
    float centerX = 0, centerY = 0, count = 0;
    const auto forEach = [&](auto visit) {
        for (int x = 0; x < region.Width(); ++x)
            for (int y = 0; y < region.Height(); ++y)
                visit(x, y);
    };
    forEach([&](int x, int y) {
        if (!has(x, y)) return;
        centerX += float(x);
        centerY += float(y);
        ++count;
    });
    // A region without cells ends here with (0, 0), before the division.
    if (count == 0) return {};
    centerX /= count;
    centerY /= count;

    SignPlace best;
    float least = std::numeric_limits<float>::max();
    const auto consider = [&](float x, float y) {
        const float distance = (x - centerX) * (x - centerX) + (y - centerY) * (y - centerY);
        // Of places that are equally near, the first one stays.
        if (distance >= least) return;
        least = distance;
        best = {x, y};
    };
    forEach([&](int x, int y) {
        const float left = float(x) - 0.5f, above = float(y) - 0.5f;
        if (has(x, y)) {
            consider(float(x), float(y));
            if (has(x, y - 1)) consider(float(x), above);
            if (has(x - 1, y)) consider(left, float(y));
        }
        // Stands outside the test of the cell itself, because either diagonal pair is enough. In a
        // 3 by 3 ring with an empty middle the mean is (1, 1). The corner (0.5, 0.5) has the
        // squared distance 0.5, beats the cell (0, 1) with 1, and comes before its three equals.
        if ((has(x, y) && has(x - 1, y - 1)) || (has(x, y - 1) && has(x - 1, y))) consider(left, above);
    });
    return best;
}

} // namespace Purrfold
