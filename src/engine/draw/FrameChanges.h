// What of a frame looks different from the frame before. Land, fog and things at rest are painted once and
// stay.
#pragma once

#include "engine/draw/FramePainter.h"

#include <cmath>

namespace Purrfold {

// What moves slowly everywhere, as waves and clouds do, takes its steps together: between them only the quick
// things are painted.
inline float CalmTime(double time) {
    constexpr double stepsPerSecond = 12;
    return float(std::floor(time * stepsPerSecond) / stepsPerSecond);
}

class FrameChanges {
public:
    // The frame again, with only those areas and triangles that have to be painted onto the last picture.
    const FrameGeometry& Since(const FrameGeometry& frame, const Pages& pages) {
        return Since(frame, frame.batches, nullptr, pages);
    }
    // The same for some of its batches; what lies below them has a picture and changes of its own.
    const FrameGeometry& Since(const FrameGeometry& frame, std::span<const FrameGeometry::Batch> batches,
                               const FrameChanges* below, const Pages& pages);
    void Forget() { _tiles.clear(); } // the last picture is gone: the next frame is painted whole
    // Each is painted whole before the next.
    std::span<const FrameGeometry::Clip> Areas() const { return _areas; }

private:
    using Batches = std::span<const FrameGeometry::Batch>;
    void Compare(const FrameGeometry& frame, Batches batches, const Pages& pages);
    void FindAreas();
    void AddArea(const FrameGeometry::Clip& area);
    void KeepTouched(const FrameGeometry& frame, Batches batches);

    // A sum of all that is painted over each square of the window, in its order.
    std::vector<std::uint64_t> _tiles, _sums;
    std::vector<FrameGeometry::Clip> _bounds; // of each triangle, within its batch's clip
    int _columns = 0, _rows = 0;
    std::vector<FrameGeometry::Clip> _areas; // to be painted anew
    FrameGeometry _changed;
};

} // namespace Purrfold
